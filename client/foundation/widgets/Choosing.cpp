#include "client/foundation/widgets/Choosing.hpp"

#include <algorithm>
#include <cmath>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ExtendedToggleGroup);
ENGINE_COMPONENT(ScrollTest);
ENGINE_COMPONENT(SnapSlider);
ENGINE_COMPONENT(SwipeDetector);
ENGINE_COMPONENT(ButtonPresser);

void ExtendedToggleGroup::Start() {
    if (toggles.empty()) return;
    currentlyEnabledToggle = toggles.front();
    for (const auto& toggle : toggles) Listen(toggle->Changed, &ExtendedToggleGroup::OnToggleTrigger);
    toggles.front()->Set(true);
}

void ExtendedToggleGroup::OnToggleTrigger(Engine::Toggle& sender, const bool& isOn) {
    if (!isOn || currentlyEnabledToggle == &sender) return;
    const auto found = std::find(toggles.begin(), toggles.end(), &sender);
    const Engine::Handle<Engine::Toggle> before = currentlyEnabledToggle;
    currentlyEnabledToggle = sender;
    if (before) before->Set(false);
    OnToggleActivate.Raise(*this, {sender, static_cast<size_t>(found - toggles.begin())});
}

void SnapSlider::Start() {
    if (!slider) slider = GetNode().Require<Engine::Slider>();
    Listen(slider->Changed, [this](Engine::Slider&, const float& value) { CalculateSnap(value); });
}

void SnapSlider::CalculateSnap(float value) {
    const float steps = std::nearbyint((value - slider->Min) / snapIncrement);
    const float snapped = std::clamp(slider->Min + steps * snapIncrement, slider->Min, slider->Max);
    slider->Set(snapped);
    onValueChanged.Raise(*this, snapped);
}

void SwipeDetector::Created() {
    auto* touchable = GetNode().Get<Engine::Touchable>();
    if (!touchable) touchable = &GetNode().Add<Engine::Touchable>();
    Listen(touchable->DragEnded, &SwipeDetector::End);
}

void SwipeDetector::End(Engine::Touchable&, const Engine::PointerEvent& event) {
    const Engine::PixelPoint way = event.Position - event.PressedAt;
    if (way.Length() <= swipeThreshold) return;
    if (std::abs(way.X) > std::abs(way.Y)) {
        (way.X > 0 ? OnSwipeRight : OnSwipeLeft).Raise(*this, 0);
    } else {
        (way.Y > 0 ? OnSwipeUp : OnSwipeDown).Raise(*this, 0);
    }
}

void ButtonPresser::PressButton() {
    if (buttonToPress) buttonToPress->Clicked.Raise(*buttonToPress, {});
}

}  // namespace Gushmere::Client
