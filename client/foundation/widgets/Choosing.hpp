#pragma once
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/ui/ScrollArea.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Toggle.hpp"

// What goes beside the engine's widgets where a screen wants to know a little more.
namespace Gushmere::Client {

// Tells which of its toggles became the active one; the first is on to begin with. A ToggleGroup above them keeps the
// player from switching the last one off.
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

// A column that is flung, with its place as a share: 1 is the top, 0 the end or a content that needs no scrolling.
class ScrollTest : public Engine::ScrollArea {
public:
    float GetVerticalNormalizedPosition() const { return GetRange() > 0 ? 1 - GetOffset() / GetRange() : 0; }
    void SetVerticalNormalizedPosition(float value) { ScrollTo((1 - value) * GetRange()); }
};

// Lets a slider stop at steps only, and tells each.
class SnapSlider : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, snapIncrement, 10), (Engine::Handle<Engine::Slider>, slider))  // none: the one beside it

    Base::Event<SnapSlider, float> onValueChanged;
    void Start() override;
    void CalculateSnap(float value);
};

// Tells which way the player swiped over its node.
class SwipeDetector : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, swipeThreshold, 100))  // pixels; shorter ones don't count

    using Swipe = Base::Event<SwipeDetector, int>;
    Swipe OnSwipeLeft, OnSwipeRight, OnSwipeUp, OnSwipeDown;
    void Created() override;

private:
    void End(Engine::Touchable& sender, const Engine::PointerEvent& event);
};

}  // namespace Gushmere::Client
