#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

class Label;
class List;

// Lets the player choose one of several texts from a list that opens over everything else. Code may write Value and
// Options at any time without raising Changed.
class DropDown : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (std::vector<std::string>, Options), (int, Value),  // index of the chosen option
                             (int, ListOrder, 1000),  // drawing order of the open list, above its neighbours
                             (int, MostRows, 6),      // visible at once
                             (Child<Label>, label),   // shows the chosen option
                             (Child<Node>, popup),    // contains the list; hidden while closed
                             (Child<List>, list))     // its rows have a Toggle and a Label "label"

    Base::Event<DropDown, int> Changed;
    void Set(int value);  // changes the value and raises Changed, as a choice by the player does
    void Open();
    void Close();
    bool IsOpen() const { return popup && popup->IsActive(); }

    void Created() override;
    void LateUpdate() override;
    void Disabled() override;
    bool TakesKeys() const override { return IsOpen() || wasOpen; }

private:
    bool wasOpen = false;   // at the start of this frame: the key that closes the list does nothing else
    Handle<Node> backdrop;  // covers the screen behind the list; a tap on it closes the list
};

}  // namespace Engine
