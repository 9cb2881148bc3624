#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Engine {
class Touchable;
}

namespace Gushmere::Client {

class PlayerAction;

// What a button without words does, and its key: told while a mouse rests on it, also when it can't be pressed. In a
// layout, beside the Button:
//
//   "ButtonTip": { "localizationTag": "tooltip_hud_rig", "hotkey": "BuyRig" }
//
// A GushmereButton brings its own key.
class ButtonTip : public Engine::Component {
public:
#define BUTTON_TIP_FIELDS(F)                                       \
    F(std::string, localizationTag, {})                            \
    F(std::string, hotkey, {}) /* an action of the InputManager */ \
    F(bool, below, false)      /* else above it, where there is room */
    GUSHMERE_FIELDS(BUTTON_TIP_FIELDS)
#undef BUTTON_TIP_FIELDS

    const PlayerAction* Action = nullptr;

    void Created() override;
    std::string GetKeyText() const;  // empty without a key
};

// The one box that shows them all, over everything else. It comes with the first ButtonTip.
class ButtonTipBox : public Engine::Component {
public:
#define BUTTON_TIP_BOX_FIELDS(F)                                                               \
    F(Engine::Child<Engine::Node>, tip, {})                                                    \
    F(Engine::Child<Engine::Label>, name, {})                                                  \
    F(Engine::Child<Engine::Node>, keyCap, {})                                                 \
    F(Engine::Child<Engine::Label>, key, {})                                                   \
    F(float, Rest, 0.4f)  /* seconds until it shows */                                         \
    F(float, Grace, 0.2f) /* seconds that it stays, so that it goes over to the next button */ \
    F(float, Gap, 8)      /* from the button */
    GUSHMERE_FIELDS(BUTTON_TIP_BOX_FIELDS)
#undef BUTTON_TIP_BOX_FIELDS

    void Created() override { tip->SetActive(false); }
    void LateUpdate() override;

private:
    ButtonTip* FindPointed();
    void Show(const ButtonTip& next);
    void Place(const ButtonTip& next);

    Engine::Handle<Engine::Touchable> pressed;  // tells nothing more until the mouse has left it
    Engine::Handle<ButtonTip> rested;
    float restedSeconds = 0, awaySeconds = 0;
};

}  // namespace Gushmere::Client
