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
    return Knob->GetRect().Width() / 2;
}

void Slider::Follow(Touchable&, const PointerEvent& event) {
    const Rect& track = GetNode().GetRect();
    const float along = GetNode().FromPixels(event.Position).X - track.Min.X - KnobRadius();
    const float length = track.Width() - 2 * KnobRadius();
    if (length > 0) Set(Lerp(Min, Max, std::clamp(along / length, 0.f, 1.f)));
}

void Slider::LateUpdate() {
    const float length = GetNode().GetRect().Width();
    const float along = Lerp(KnobRadius(), length - KnobRadius(), GetFraction());
    if (Knob) {
        Knob->SetAnchors({0, 0.5f}, {0, 0.5f});
        Knob->SetPosition({along, Knob->GetPosition().Y});
    }
    if (Bar) {
        Bar->SetAnchors({0, 0}, {0, 1});
        Bar->SetPivot({0, 0.5f});
        Bar->SetSize({std::max(0.f, along - Bar->GetPosition().X), Bar->GetSize().Y});
    }
}

}  // namespace Engine
