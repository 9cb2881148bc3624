#pragma once
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/ScrollArea.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Toggle.hpp"

// Components that tell a screen which toggle is selected, which value a slider has, how far a list is scrolled, and
// when the player swipes. Another one presses buttons.
namespace Gushmere::Client {

// Reports which of the given toggles is selected. The first one is selected initially. A ToggleGroup on a parent node
// ensures that one of them always stays selected.
class ExtendedToggleGroup : public Engine::Component {
public:
    using Toggles = std::vector<Engine::Handle<Engine::Toggle>>;
    GUSHMERE_MEMBERS((Toggles, toggles))

    struct Activated {
        Engine::Toggle& Toggle;
        size_t Index;
    };
    Base::Event<ExtendedToggleGroup, Activated> OnToggleActivate;
    Engine::Handle<Engine::Toggle> currentlyEnabledToggle;

    void SetActive(size_t id) { toggles.at(id)->Set(true); }
    void Start() override;

private:
    void OnToggleTrigger(Engine::Toggle& sender, const bool& isOn);
};

// A vertical list that reports its scroll position as a fraction: 1 at the top, 0 at the end or if scrolling isn't
// necessary.
class ScrollTest : public Engine::ScrollArea {
public:
    float GetVerticalNormalizedPosition() const { return GetRange() > 0 ? 1 - GetOffset() / GetRange() : 0; }
    void SetVerticalNormalizedPosition(float value) { ScrollTo((1 - value) * GetRange()); }
};

// Restricts a slider to multiples of a step and reports each change.
class SnapSlider : public Engine::Component {
public:
    // snapIncrement: the distance between two valid values. slider: if empty, the slider on the same node is used.
    GUSHMERE_MEMBERS((float, snapIncrement, 10), (Engine::Handle<Engine::Slider>, slider))

    Base::Event<SnapSlider, float> onValueChanged;
    void Start() override;
    void CalculateSnap(float value);
};

// Presses another button, for animations and other widgets that need to do so. For other editions.
class ButtonPresser : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Button>, buttonToPress))

    void PressButton();
};

// Reports the direction of swipes over its node.
class SwipeDetector : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, swipeThreshold, 100))  // in pixels; shorter movements are ignored

    using Swipe = Base::Event<SwipeDetector, int>;
    Swipe OnSwipeLeft, OnSwipeRight, OnSwipeUp, OnSwipeDown;
    void Created() override;

private:
    void End(Engine::Touchable& sender, const Engine::PointerEvent& event);
};

}  // namespace Gushmere::Client
