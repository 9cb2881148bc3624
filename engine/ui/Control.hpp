#pragma once
#include "engine/input/Touchable.hpp"

namespace Engine {

class Graphic;
struct Sound;
struct Sprite;

// Base of the widgets that players work: buttons, toggles, sliders, fields. What a StateLook shows is this state.
class Control : public Touchable {
public:
#define CONTROL_FIELDS(F)       \
    F(bool, Interactable, true) \
    F(const Sound*, ClickSound, nullptr)
    GUSHMERE_DERIVED_FIELDS(Touchable, CONTROL_FIELDS)
#undef CONTROL_FIELDS

    enum class State { Normal, Hover, Pressed, Disabled };
    State GetState() const;

    void Created() override;
    void Disabled() override;
    bool IsInteractable() const override { return Interactable; }

    // Clicks as the player's pointer does, for code. Nothing happens while it is hidden or isn't interactable.
    void Click();
    // The same for keys: nothing happens either while the player types, or while something lies over it.
    void ClickByKey();

private:
    bool over = false, held = false;
};

// Shows the state of the control above it (or beside it) in the tree: put it on each Image or Label that changes.
// A control whose own Image has none gets a plain one. Code may change the picture and its tint at any time.
class StateLook : public Component {
public:
#define STATE_LOOK_FIELDS(F)                                                                     \
    F(const Sprite*, HoverPicture, nullptr) /* none: the usual picture, with the state's tint */ \
    F(const Sprite*, PressedPicture, nullptr)                                                    \
    F(const Sprite*, DisabledPicture, nullptr)                                                   \
    F(Color, HoverTint, {1, 1, 1, 1})                                                            \
    F(Color, PressedTint, {0.8f, 0.8f, 0.8f, 1})                                                 \
    F(Color, DisabledTint, {0.7f, 0.7f, 0.7f, 0.6f})                                             \
    F(Vec2, PressedShift, {}) /* how far it moves while pressed */
    GUSHMERE_FIELDS(STATE_LOOK_FIELDS)
#undef STATE_LOOK_FIELDS

    void Enabled() override;
    void LateUpdate() override;
    void Disabled() override { Show(Control::State::Normal); }

private:
    void Show(Control::State state);
    Handle<Control> control;
    Handle<Graphic> graphic;
    const Sprite *usualPicture = nullptr, *shownPicture = nullptr;
    Color usualTint, shownTint;
    bool isShifted = false;
};

}  // namespace Engine
