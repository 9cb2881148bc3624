#include "engine/ui/Slider.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Slider);

void Slider::Created() {
    Control::Created();
    Listen(Pressed, &Slider::Follow);
    Listen(Dragged, &Slider::Follow);
    LateUpdate();
}

void Slider::Set(float value) {
    value = std::clamp(Whole ? std::nearbyint(value) : value, Min, std::max(Min, Max));
    if (value == Value) return;
    Value = value;
    Changed.Raise(*this, value);
}

float Slider::KnobRadius() const {
    if (!Knob) return 0;
    const Vec2 size = Knob->GetRect().Size();
    return (Vertical ? size.Y : size.X) / 2;
}

void Slider::Follow(Touchable&, const PointerEvent& event) {
    const Rect& track = GetNode().GetRect();
    const Vec2 point = GetNode().FromPixels(event.Position) - track.Min;
    const float length = (Vertical ? track.Height() : track.Width()) - 2 * KnobRadius();
    if (length > 0) Set(Lerp(Min, Max, std::clamp(((Vertical ? point.Y : point.X) - KnobRadius()) / length, 0.f, 1.f)));
}

void Slider::LateUpdate() {
    const Rect& track = GetNode().GetRect();
    const float length = Vertical ? track.Height() : track.Width();
    const float along = Lerp(KnobRadius(), length - KnobRadius(), GetFraction());
    const auto place = [&](Vec2 anchor) { return Vertical ? Vec2{anchor.Y, anchor.X} : anchor; };
    if (Knob) {
        Knob->SetAnchors(place({0, 0.5f}), place({0, 0.5f}));
        const Vec2 now = Knob->GetPosition();
        Knob->SetPosition(Vertical ? Vec2{now.X, along} : Vec2{along, now.Y});
    }
    if (Bar) {
        Bar->SetAnchors({0, 0}, place({0, 1}));
        Bar->SetPivot(place({0, 0.5f}));
        const Vec2 start = Bar->GetPosition(), size = Bar->GetSize();
        Bar->SetSize(Vertical ? Vec2{size.X, std::max(0.f, along - start.Y)}
                              : Vec2{std::max(0.f, along - start.X), size.Y});
    }
}

}  // namespace Engine
