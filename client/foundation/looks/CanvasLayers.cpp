#include "client/foundation/looks/CanvasLayers.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Canvas.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(CanvasSafeZoneHandler);
ENGINE_COMPONENT(UniformParentFitter);

using Engine::Vec2;

void CanvasSafeZoneHandler::Layout() {
    const Engine::Node& node = GetNode();
    const Engine::Screen& screen = GetApp().Screen;
    const Vec2 low = node.FromPixels({0, 0});
    const Vec2 high = node.FromPixels({static_cast<float>(screen.Width), static_cast<float>(screen.Height)});
    const Vec2 window = high - low, corner = low - node.GetRect().Min;
    const auto place = [&](Engine::Node& layer, Vec2 pivot, Vec2 position, Vec2 size) {
        layer.SetAnchors({0, 0}, {0, 0});
        layer.SetPivot(pivot);
        layer.SetPosition(position);
        layer.SetSize(size);
    };
    if (backgroundLayer) {
        place(*backgroundLayer, {0, 0},
              {backgroundUsesHorizontalOffset ? 0 : corner.X, backgroundUsesVerticalOffset ? 0 : corner.Y}, window);
    }
    if (letterboxLayer) {
        const float widest = node.GetInParents<Engine::Canvas>()->WidestAspect.X;
        place(*letterboxLayer, {0.5f, 0}, corner + Vec2{window.X / 2, 0}, {std::min(window.X, widest), window.Y});
    }
}

// Stretches its node over the parent, apart from margins, and sets its drawing order.
class SubCanvasController : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, left), (float, right), (float, top), (float, bottom), (std::string, sortingLayer),
                     (int, orderInLayer))  // the drawing order within sortingLayer, by default the parent's layer

    void Enabled() override {
        Engine::Node& node = GetNode();
        if (!sortingLayer.empty()) node.SetLayer(sortingLayer);
        if (orderInLayer != 0) node.SetOrder(orderInLayer);
        node.SetAnchors({0, 0}, {1, 1});
        node.SetSize({-left - right, -bottom - top});
        // The position of a stretched node is the distance between its pivot and the same relative point of the parent.
        const Vec2 pivot = node.GetPivot();
        node.SetPosition(Vec2{left, bottom} * (Vec2{1, 1} - pivot) - Vec2{right, top} * pivot);
    }
};
ENGINE_COMPONENT(SubCanvasController);

void UniformParentFitter::UpdateSize() {
    const float room = GetNode().GetParent()->GetRect().Width();
    if (room != 0) GetNode().SetSize(GetNode().GetSize() * (room / GetNode().GetSize().X));
}

void ChangeParentScale(Engine::Node& parent, float scale) {
    const Vec2 change{parent.GetScale().X / scale, parent.GetScale().Y / scale};
    parent.SetScale(scale);
    for (size_t i = 0; i < parent.ChildCount(); ++i) {
        Engine::Node& child = parent.GetChild(i);
        child.SetPosition({child.GetPosition().X * change.X, child.GetPosition().Y * change.Y});
        child.SetScale({child.GetScale().X * change.X, child.GetScale().Y * change.Y});
    }
}

}  // namespace Gushmere::Client
