#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Engine {
class App;
class Control;
class Touchable;
}  // namespace Engine

namespace Gushmere::Client {

class PlayerAction;

// Explains a button without text, and shows its hotkey, while the mouse rests on it. Also works for disabled buttons.
// In a layout, beside the Button:
//
//   "ButtonTip": { "localizationTag": "tooltip_hud_rig", "hotkey": "BuyRig" }
//
// A GushmereButton sets the hotkey itself.
class ButtonTip : public Engine::Component {
public:
    // hotkey: the name of an InputManager action
    GUSHMERE_MEMBERS((std::string, localizationTag), (std::string, hotkey),
                     (bool, below),      // shows the tip below the button instead of above
                     (bool, beside),     // shows the tip beside the button, towards the middle of the screen
                     (float, sides, 0))  // the minimum distance from both sides of the screen

    const PlayerAction* Action = nullptr;
    std::vector<std::string> Values;  // the values of the text's placeholders: name, value, name, value ...
    std::string Refusal;              // the text key of the reason why the button is disabled

    // Enables the button if `refusal` is null. Otherwise disables it, and shows the text with this key when it is
    // pressed. Pass an empty text if the button is only disabled for a moment.
    static void Refuse(Engine::Control& button, const char* refusal);

    void Created() override;
    std::string GetKeyText() const;  // returns the hotkey's name, or an empty text if there is none
};

// The box in which all tips appear, above everything else. The first ButtonTip creates it.
class ButtonTipBox : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, tip), (Engine::Child<Engine::Label>, name),
                     (Engine::Child<Engine::Node>, keyCap), (Engine::Child<Engine::Label>, key),
                     (float, Rest, 0.4f),   // seconds that the mouse must rest until a tip appears
                     (float, Grace, 0.2f),  // seconds until a tip disappears, unless the mouse reaches another button
                     (float, Gap, 8),       // the distance between the tip and the button
                     (float, Reading, 3))   // how many seconds to show the reason why a button is disabled

    static bool IsOpen(Engine::App& app);
    static void HideTipsOver(Engine::Node& offer);  // keeps tips from covering this node while it is visible

    void Created() override { tip->SetActive(false); }
    void LateUpdate() override;

private:
    ButtonTip* FindPointed();
    void FindRefused();
    void Show(const ButtonTip& next, const std::string& text);
    void Place(const ButtonTip& next);

    Engine::Handle<Engine::Touchable> pressed;  // the last pressed widget; shows no tip until the mouse has left it
    Engine::Handle<ButtonTip> rested;
    Engine::Handle<ButtonTip> refused;  // the disabled button that was pressed last, while its reason is shown
    float restedSeconds = 0, awaySeconds = 0, refusedSeconds = 0;
};

}  // namespace Gushmere::Client
