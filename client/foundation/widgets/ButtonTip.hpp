#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Engine {
class App;
class Touchable;
}  // namespace Engine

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
    GUSHMERE_MEMBERS((std::string, localizationTag), (std::string, hotkey),  // an action of the InputManager
                     (bool, below),                                          // else above it, where there is room
                     (float, sides, 0))                                      // that it leaves free at both edges

    const PlayerAction* Action = nullptr;

    void Created() override;
    std::string GetKeyText() const;  // empty without a key
};

// The one box that shows them all, over everything else. It comes with the first ButtonTip.
class ButtonTipBox : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, tip), (Engine::Child<Engine::Label>, name),
                     (Engine::Child<Engine::Node>, keyCap), (Engine::Child<Engine::Label>, key),
                     (float, Rest, 0.4f),   // seconds until it shows
                     (float, Grace, 0.2f),  // seconds that it stays, so that it goes over to the next button
                     (float, Gap, 8))       // from the button

    static bool IsOpen(Engine::App& app);
    static void KeepOff(Engine::Node& offer);  // no tip covers it while it is seen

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
