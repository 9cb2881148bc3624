#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

class Label;

// Listen to Clicked.
class Button : public Control {
public:
    // What its words alone don't say of a press: the question that it answers, and of what it does once more for each
    // press, such as to sell one, which one it is. Who pressed before either changed didn't mean it, and isn't heard
    // (input/Surprises.hpp).
    Handle<Label> Question;
    int Turn = 0;
};

}  // namespace Engine
