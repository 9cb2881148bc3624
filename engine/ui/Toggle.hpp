#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

// Of the toggles that name it as their group, or lie below it in the tree, at most one is on.
class ToggleGroup : public Component {
public:
#define TOGGLE_GROUP_FIELDS(F) F(bool, AllowsNone, false) /* the player may switch off the one that is on */
    GUSHMERE_FIELDS(TOGGLE_GROUP_FIELDS)
#undef TOGGLE_GROUP_FIELDS
};

// Something that is on or off: a tick, a switch, a tab. Write On to change it without telling anybody.
class Toggle : public Control {
public:
#define TOGGLE_FIELDS(F)                                   \
    F(bool, On, false)                                     \
    F(Handle<Node>, OnPart, {})       /* seen while on */  \
    F(Handle<Node>, OffPart, {})      /* seen while off */ \
    F(Handle<ToggleGroup>, Group, {}) /* none: the nearest above it */
    GUSHMERE_DERIVED_FIELDS(Control, TOGGLE_FIELDS)
#undef TOGGLE_FIELDS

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
