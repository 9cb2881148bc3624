#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

// Of the toggles that name it as their group, or lie below it in the tree, at most one is on.
class ToggleGroup : public Component {
public:
    GUSHMERE_MEMBERS((bool, AllowsNone))  // the player may switch off the one that is on
};

// Something that is on or off: a tick, a switch, a tab. Write On to change it without telling anybody.
class Toggle : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (bool, On), (Handle<Node>, OnPart),  // seen while on
                             (Handle<Node>, OffPart),                      // seen while off
                             (Handle<ToggleGroup>, Group))                 // none: the nearest above it

    Base::Event<Toggle, bool> Changed;
    // As the player does, telling the listeners. In a group, the others first say that they are off.
    void Set(bool on);
    ToggleGroup* GetGroup() const;

    void Created() override;
    void Enabled() override { LateUpdate(); }
    void LateUpdate() override;

private:
    std::vector<Toggle*> OthersThatAreOn() const;
    bool wasOn = false;
};

}  // namespace Engine
