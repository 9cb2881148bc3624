#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class PlayerAction;

// Base class for the buttons in a level. Derived classes override OnClick. The layout puts an engine Button on the same
// node.
class GushmereButton : public LevelComponent {
public:
    GUSHMERE_MEMBERS((std::string, hotkey))  // an action of the InputManager, triggered when its key is released

    PlayerAction* Hotkey = nullptr;
    std::string Refusal;  // the key of the reason why the button is disabled; empty if it is only temporary

    void Created() override;
    void Update() override;

protected:
    virtual void OnClick() = 0;
    // Changes the text that appears under the mouse pointer, if the button has one.
    void SetTip(std::string_view localizationTag);
    // Disables the button while a limit is reached, and sets the tip that explains it.
    void SetLimit(bool isReached, const char* words, const char* otherwise);
    // Shows a price on the button, with a red gradient if the player can't pay it.
    static void ShowPrice(Engine::Label& label, std::string text, bool canPay);
    Engine::Button& GetButton() const { return GetNode().Require<Engine::Button>(); }
};

}  // namespace Gushmere::Client
