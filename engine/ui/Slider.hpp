#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

// A value that the player drags. Write Value to change it without telling anybody.
class Slider : public Control {
public:
#define SLIDER_FIELDS(F)                                                                 \
    F(float, Min, 0)                                                                     \
    F(float, Max, 1)                                                                     \
    F(float, Value, 0)                                                                   \
    F(float, Step, 0) /* it stops at multiples of this, counted from Min; 0: anywhere */ \
    F(bool, Vertical, false)                                                             \
    F(Handle<Node>, Knob, {}) /* both are placed along this node's rectangle */          \
    F(Handle<Node>, Bar, {})  /* from its beginning to the knob */
    GUSHMERE_DERIVED_FIELDS(Control, SLIDER_FIELDS)
#undef SLIDER_FIELDS

    Base::Event<Slider, float> Changed;
    void Set(float value);  // as the player does, telling the listeners
    float GetFraction() const { return Max > Min ? std::clamp((Value - Min) / (Max - Min), 0.f, 1.f) : 0; }

    void Created() override;
    void LateUpdate() override;

private:
    void Follow(Touchable& sender, const PointerEvent& event);
    float KnobRadius() const;
};

}  // namespace Engine
