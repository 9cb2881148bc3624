#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

class Label;
class List;

// Lets the player choose one of several texts from a list that opens over everything else, with the pointer or with the
// keys Up, Down and Return. Code may write Value and Options at any time without raising Changed.
class DropDown : public Control {
public:
    // Value: index of the chosen option.
    GUSHMERE_DERIVED_MEMBERS(Control, (std::vector<std::string>, Options), (int, Value),
                             (int, ListOrder, 1000),  // drawing order of the open list, which must cover other widgets
                             (int, MostRows, 6),      // maximum number of rows that are visible at once
                             (Child<Label>, label),   // the label that shows the chosen option
                             (Child<Node>, popup),    // contains the list; hidden while the list is closed
                             (Child<List>, list))     // the list of options; each row has a Toggle and a Label "label"

    Base::Event<DropDown, int> Changed;
    void Set(int value);  // changes the value and raises Changed, as if the player had chosen it
    void Open();
    void Close();
    bool IsOpen() const { return popup && popup->IsActive(); }

    void Created() override;
    void LateUpdate() override;
    void Disabled() override;
    bool TakesKeys() const override { return IsOpen() || wasOpen; }

private:
    void ReadKeys();
    int marked = 0;         // index of the option that Return chooses
    bool wasOpen = false;   // whether the list was open at the frame's start and receives the keys
    Handle<Node> backdrop;  // covers the screen behind the list; a tap on it closes the list
};

}  // namespace Engine
