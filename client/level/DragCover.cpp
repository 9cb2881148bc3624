#include "client/level/DragCover.hpp"

#include <algorithm>

#include "engine/input/Pointers.hpp"
#include "engine/render/Graphic.hpp"

namespace Gushmere::Client {

using namespace Engine;

void DragCover::Begin(Scene& scene) {
    seen.clear();
    const auto add = [this](const auto& things) {
        for (const auto* thing : things) {
            Node& node = thing->GetNode();
            if (node.IsActiveInScene() && node.IsOnCanvas()) seen.emplace_back(node);
        }
    };
    add(scene.GetRoot().GetAllBelow<Graphic>());
    add(scene.GetRoot().GetAllBelow<Touchable>());
}

bool DragCover::IsOver(Pointers& pointers, PixelPoint point) const {
    const auto wasSeen = [this](const Node* node) {
        return std::ranges::any_of(seen, [node](const Handle<Node>& one) { return one == node; });
    };
    return std::ranges::any_of(pointers.GetNodesUnder(point), wasSeen);
}

}  // namespace Gushmere::Client
