#include "engine/ui/ZoomArea.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(ZoomArea);

void ZoomArea::Created() {
    Listen(Dragged, [this](Touchable&, const PointerEvent& event) { Drag(event.Change); });
    Listen(Wheeled,
           [this](Touchable&, const PointerEvent& event) { Zoom(std::pow(WheelStep, event.Wheel.Y), event.Position); });
    Listen(Pinched, [this](Touchable&, const PointerEvent& event) {
        Drag(event.Change);
        Zoom(event.Zoom, event.Position);
    });
}

void ZoomArea::Drag(PixelPoint change) {
    const Node& outer = *content->GetParent();
    content->SetPosition(content->GetPosition() + outer.FromPixels(change) - outer.FromPixels({}));
    KeepInside();
}

void ZoomArea::Zoom(float factor, PixelPoint around) {
    const Vec2 point = content->FromPixels(around);
    content->SetScale(std::clamp(GetZoom() * factor, MinZoom, MaxZoom));
    const Node& outer = *content->GetParent();
    const Vec2 now = outer.GetTransform().Inverse() * (content->GetTransform() * point);
    content->SetPosition(content->GetPosition() + outer.FromPixels(around) - now);
    KeepInside();
}

void ZoomArea::LookAt(Vec2 point, float zoom) {
    content->SetScale(std::clamp(zoom, MinZoom, MaxZoom));
    const Transform inverse = content->GetParent()->GetTransform().Inverse();
    const Vec2 middle = inverse * (GetNode().GetTransform() * GetNode().GetRect().Centre());
    content->SetPosition(content->GetPosition() + middle - inverse * (content->GetTransform() * point));
    KeepInside();
}

// The content covers the area; where it is smaller it lies in the middle.
void ZoomArea::KeepInside() {
    const Rect& view = GetNode().GetRect();
    const Transform inverse = GetNode().GetTransform().Inverse();
    const Rect shown = (inverse * content->GetTransform()).Around(content->GetRect());
    const auto shift = [](float low, float high, float from, float to) {
        if (to - from < high - low) return (low + high - from - to) / 2;
        return from > low ? low - from : to < high ? high - to : 0;
    };
    const Vec2 change{shift(view.Min.X, view.Max.X, shown.Min.X, shown.Max.X),
                      shift(view.Min.Y, view.Max.Y, shown.Min.Y, shown.Max.Y)};
    if (change != Vec2{}) content->SetPosition(content->GetPosition() + change);
    Moved.Raise(*this, GetZoom());
}

}  // namespace Engine
