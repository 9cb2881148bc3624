#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

class Label;

// A control for single presses: subscribe to Clicked.
class Button : public Control {
public:
    // Describe what a press means, if the button's own text isn't enough: the question that the button answers, and a
    // number that must change whenever a press would act on something else. A press that was meant for an earlier
    // question or number is ignored (see input/ClickGuard.hpp).
    Handle<Label> Question;
    int Turn = 0;
};

}  // namespace Engine
