#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

// Lets the player drag a value between Min and Max. Code may write Value without raising Changed.
class Slider : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (float, Min), (float, Max, 1), (float, Value),
                             (bool, Whole),         // allows only whole numbers
                             (Handle<Node>, Knob),  // moves along the slider's rectangle
                             (Handle<Node>, Bar))   // a bar from the slider's beginning to the knob

    Base::Event<Slider, float> Changed;
    void Set(float value);  // changes the value and raises Changed, as dragging does
    float GetFraction() const { return Max > Min ? std::clamp((Value - Min) / (Max - Min), 0.f, 1.f) : 0; }

    void Created() override;
    void LateUpdate() override;

private:
    void Follow(Touchable& sender, const PointerEvent& event);
    float KnobRadius() const;
};

}  // namespace Engine
