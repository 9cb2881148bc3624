#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

// Allows at most one of its toggles to be on. They are those that name it as their group, or lie below it in the tree.
class ToggleGroup : public Component {
public:
    GUSHMERE_MEMBERS((bool, AllowsNone))  // the player may also switch off the active toggle
};

// A control that is on or off, such as a check box, a switch or a tab. Code may write On without raising Changed.
class Toggle : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (bool, On), (Handle<Node>, OnPart),  // visible while on
                             (Handle<Node>, OffPart),                      // visible while off
                             (Handle<ToggleGroup>, Group))                 // null: the nearest one above it

    Base::Event<Toggle, bool> Changed;
    // Switches it and raises Changed, as a click does. The other toggles of its group are switched off first.
    void Set(bool on);
    ToggleGroup* GetGroup() const;

    void Created() override;
    void Enabled() override { LateUpdate(); }
    void LateUpdate() override;

private:
    std::vector<Toggle*> GetOthersThatAreOn() const;
    bool wasOn = false;
};

}  // namespace Engine
