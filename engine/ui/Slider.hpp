#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

// A value that the player drags. Write Value to change it without telling anybody.
class Slider : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (float, Min), (float, Max, 1), (float, Value),
                             (bool, Whole),                           // it stops at whole numbers
                             (bool, Vertical), (Handle<Node>, Knob),  // both are placed along this node's rectangle
                             (Handle<Node>, Bar))                     // from its beginning to the knob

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
