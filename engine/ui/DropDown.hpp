#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

class Label;
class List;

// One of several texts, chosen from a list that opens over all else. Write Value and Options at any time; that tells
// nobody.
class DropDown : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (std::vector<std::string>, Options), (int, Value),  // which of them
                             (int, ListOrder, 1000),  // of the open list, so that it lies over its neighbours
                             (int, MostRows, 6),      // in sight at once
                             (Child<Label>, label),
                             (Child<Node>, popup),  // hidden until it opens; its own picture frames the list
                             (Child<List>, list))   // its rows have a Toggle and a Label "label"

    Base::Event<DropDown, int> Changed;
    void Set(int value);  // as the player does, telling the listeners
    void Open();
    void Close();
    bool IsOpen() const { return popup && popup->IsActive(); }

    void Created() override;
    void LateUpdate() override;
    void Disabled() override;
    bool TakesKeys() const override { return IsOpen() || wasOpen; }

private:
    bool wasOpen = false;   // in this frame: the key that closes it does nothing else
    Handle<Node> backdrop;  // a tap beside the list closes it
};

}  // namespace Engine
