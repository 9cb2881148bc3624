#include "engine/motion/Figure.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "engine/app/App.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Figure);

float GetPicturePixelsPerUnit(const Node& node) {
    return node.IsOnCanvas() ? PicturePixelsPerUnit : node.GetScene().PixelsPerUnit;
}

float GetMotionTime(const Component& motion, bool realTime) {
    if (realTime) return motion.GetClock().RealDelta;
    const bool stands = motion.GetScene().IsPaused() && motion.GetNode().GetSpace() == Space::World;
    return stands ? 0 : motion.GetClock().Delta;
}

void Figure::SetName(std::string name) {
    if (name == Name) return;
    Name = std::move(name);
    if (parts) Build();
}

Node* Figure::GetPart(std::string_view id) const { return parts ? parts->Find(id) : nullptr; }

ClipPlayer& Figure::GetPlayer() const { return GetNode().Require<ClipPlayer>(); }

void Figure::Build() {
    constexpr Base::Log log("Figure");
    if (!parts) {
        Node& made = GetNode().AddChild("parts");
        made.SetOwnsIds(true);  // several figures in a layout can have a part with the same id, like "head"
        made.SetAnchors(GetNode().GetPivot(), GetNode().GetPivot());
        parts = made;
    }
    const FigureParts* figure = GetApp().Resources.GetFigure(Name);
    if (!figure) return log.Error("{}: there is no figure \"{}\"", GetNode().GetPath(), Name);
    const float pixelsPerUnit = GetPicturePixelsPerUnit(GetNode());
    std::vector<Node*> kept;
    for (const FigurePart& part : *figure) {
        Node* parent = part.Parent.empty() ? parts.Get() : parts->Find(part.Parent);
        Node* node = parts->Find(part.Id);
        const bool isNew = !node;
        if (isNew) node = &(parent ? *parent : *parts).AddChild(part.Id);
        node->SetIndex(SIZE_MAX);
        Image& image = isNew ? node->Add<Image>([&](Image& added) {
            added.Tint = Tint;
            added.BlocksTouch = false;
        })
                             : node->Require<Image>();
        image.Picture = part.Picture;
        node->SetPosition(part.At / pixelsPerUnit);
        if (isNew) node->SetActive(!part.IsHidden);
        kept.push_back(node);
    }
    for (Image* image : parts->GetAllBelow<Image>()) {
        if (std::ranges::find(kept, &image->GetNode()) == kept.end()) image->GetNode().Destroy();
    }
}

}  // namespace Engine
