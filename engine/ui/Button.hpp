#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

class Label;

// A control for single presses: subscribe to Clicked.
class Button : public Control {
public:
    // Question and Turn tell what a press means, if the button's own text isn't enough. Question is the text that the
    // button answers. Turn is a number that must change whenever a press would have another effect. If one of them has
    // changed since the player aimed at the button, the press is ignored (see input/ClickGuard.hpp).
    Handle<Label> Question;
    int Turn = 0;
};

}  // namespace Engine
