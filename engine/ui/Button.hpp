#pragma once
#include "engine/input/Touchable.hpp"

namespace Engine {

struct Sprite;

// A Touchable that shows what it feels: listen to Clicked. The picture is its node's Image.
class Button : public Touchable {
public:
#define BUTTON_FIELDS(F)                                                                         \
    F(bool, Interactable, true)                                                                  \
    F(const Sprite*, HoverPicture, nullptr) /* none: the usual picture, with the state's tint */ \
    F(const Sprite*, PressedPicture, nullptr)                                                    \
    F(const Sprite*, DisabledPicture, nullptr)                                                   \
    F(Color, HoverTint, {1, 1, 1, 1})                                                            \
    F(Color, PressedTint, {0.8f, 0.8f, 0.8f, 1})                                                 \
    F(Color, DisabledTint, {0.6f, 0.6f, 0.6f, 0.6f})
    GUSHMERE_DERIVED_FIELDS(Touchable, BUTTON_FIELDS)
#undef BUTTON_FIELDS

    void Created() override;
    void Update() override;
    void Disabled() override;
    bool IsInteractable() const override { return Interactable; }
    // As if clicked; for hotkeys. Does nothing while it isn't interactable or is hidden.
    void Click();

private:
    enum class Look { Usual, Hover, Pressed, Disabled };
    void Show(Look next);
    bool over = false, held = false;
    Look look = Look::Usual;
    const Sprite* usualPicture = nullptr;
    Color usualTint;
};

}  // namespace Engine
