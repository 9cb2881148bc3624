#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

class Label;

// A control for single presses: subscribe to Clicked.
class Button : public Control {
public:
    // Question and Turn describe what a press would do now, for buttons whose own text doesn't tell this. Question is
    // the text that the button answers. Turn is a number that changes whenever a press would have another effect. If
    // either has changed since the player aimed at the button, the press is ignored (see input/ClickGuard.hpp).
    Handle<Label> Question;
    int Turn = 0;
};

}  // namespace Engine
