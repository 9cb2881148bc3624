#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

class Label;

// A control for single presses: subscribe to Clicked.
class Button : public Control {
public:
    // What a press means beyond the button's own text: the question that the button answers, and a number that changes
    // whenever another press would act on something else. A press that was aimed at an earlier question or number is
    // ignored (see input/ClickGuard.hpp).
    Handle<Label> Question;
    int Turn = 0;
};

}  // namespace Engine
