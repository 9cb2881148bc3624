#pragma once
#include "engine/input/Touchable.hpp"

namespace Engine {

class Graphic;
struct Sound;
struct Sprite;

// Base of the widgets that players work: buttons, toggles, sliders, fields. What a StateLook shows is this state.
class Control : public Touchable {
public:
    GUSHMERE_DERIVED_MEMBERS(Touchable, (bool, Interactable, true), (const Sound*, ClickSound))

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
    GUSHMERE_MEMBERS((const Sprite*, HoverPicture),  // none: the usual picture, with the state's tint
                     (const Sprite*, PressedPicture), (const Sprite*, DisabledPicture),
                     (Color, HoverTint, {1, 1, 1, 1}), (Color, PressedTint, {0.8f, 0.8f, 0.8f, 1}),
                     (Color, DisabledTint, {0.7f, 0.7f, 0.7f, 0.6f}),
                     (Vec2, PressedShift))  // how far it moves while pressed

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
