#include "engine/ui/Canvas.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/render/Texture.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Canvas);

void Canvas::Created() {
    Node& node = GetNode();
    node.MarkMoved();
    node.space = InWorld ? Space::World : Space::Screen;
    Fit();
}

void Canvas::Fit() {
    if (!Fits || InWorld) return;
    const Screen& screen = GetApp().Screen;
    const RenderTarget* target = GetScene().Target;
    const Rect window{{0, 0},
                      {static_cast<float>(target ? target->Width : screen.Width),
                       static_cast<float>(target ? target->Height : screen.Height)}};
    Rect area = WholeWindow || target || screen.SafeArea.IsEmpty() ? window : screen.SafeArea;
    const float scale = std::min(area.Width() / DesignSize.X, area.Height() / DesignSize.Y);
    const float widest = area.Height() * WidestAspect.X / WidestAspect.Y;
    if (!WholeWindow && area.Width() > widest) area = Rect::Around(area.Centre(), {widest, area.Height()});
    if (scale <= 0) return;
    Node& node = GetNode();
    node.SetAnchors({0, 0}, {0, 0});
    node.SetPivot({0, 0});
    node.SetPosition(area.Min);
    node.SetScale(scale);
    node.SetSize(area.Size() / scale);
}

}  // namespace Engine
