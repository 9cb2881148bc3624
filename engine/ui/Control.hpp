#pragma once
#include "engine/input/Touchable.hpp"

namespace Engine {

class Graphic;
struct Sound;
struct Sprite;

// Base class of all widgets that players operate: buttons, toggles, sliders, text fields. A StateLook shows the
// control's state.
class Control : public Touchable {
public:
    GUSHMERE_DERIVED_MEMBERS(Touchable, (bool, Interactable, true), (const Sound*, ClickSound))

    enum class State { Normal, Hover, Pressed, Disabled };
    State GetState() const;

    void Created() override;
    void Disabled() override;
    bool IsInteractable() const override { return Interactable; }

    // Clicks the control from code. Does nothing while the control is hidden or not interactable.
    void Click();
    // Clicks the control for a hotkey. Unlike Click, this also does nothing while the player is typing or while
    // something covers the control.
    void ClickByKey();

protected:
    // Returns whether a click changes anything now. If not, it makes no sound.
    virtual bool HasEffect() const { return true; }

private:
    bool over = false, held = false;
};

// Changes the look of an Image or Label with the state of its control, which is the nearest one on the same node or
// above. A control without a StateLook adds one to its own Image. Other code may still change the picture and its tint
// at any time.
class StateLook : public Component {
public:
    GUSHMERE_MEMBERS((const Sprite*, HoverPicture),  // if null, the normal picture is shown in the tint of the state
                     (const Sprite*, PressedPicture), (const Sprite*, DisabledPicture),
                     (Color, HoverTint, {1, 1, 1, 1}), (Color, PressedTint, {0.8f, 0.8f, 0.8f, 1}),
                     (Color, DisabledTint, {0.7f, 0.7f, 0.7f, 0.6f}),
                     (Vec2, PressedShift))  // shifts the node by this vector while the control is pressed

    // Sets the pictures of all states. `path` is their common beginning, such as "ui/button_red" for
    // "ui/button_red_hover".
    void SetPictures(const std::string& path);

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
