#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

// Allows at most one of its toggles to be on. A toggle belongs to the group that it names, or to the nearest one above
// it in the tree.
class ToggleGroup : public Component {
public:
    GUSHMERE_MEMBERS((bool, AllowsNone))  // whether the player may switch off the active toggle
};

// A control that is on or off, such as a check box, a switch or a tab. Code may write On without raising Changed.
class Toggle : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (bool, On), (Handle<Node>, OnPart),  // OnPart is visible while the toggle is on
                             (Handle<Node>, OffPart),                      // visible only while the toggle is off
                             (Handle<ToggleGroup>, Group))  // if null, the nearest group above the toggle is used

    Base::Event<Toggle, bool> Changed;
    // Switches the toggle and raises Changed, as a click does. The other toggles of its group are switched off first.
    void Set(bool on);
    ToggleGroup* GetGroup() const;

    void Created() override;
    void Enabled() override { LateUpdate(); }
    void LateUpdate() override;

protected:
    bool HasEffect() const override;

private:
    std::vector<Toggle*> GetOthersTurnedOn() const;
    bool wasOn = false;
};

}  // namespace Engine
