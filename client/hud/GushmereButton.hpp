#pragma once
#include "client/level/LevelView.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class PlayerAction;

// A button of the level's HUD: says in OnClick what it does. Its node comes from a layout, with an engine's Button
// beside this component.
class GushmereButton : public LevelComponent {
public:
    GUSHMERE_MEMBERS((std::string, hotkey))  // an action of the InputManager; it clicks when its key goes up

    PlayerAction* Hotkey = nullptr;
    std::string Refusal;  // while it can't be pressed: the key of why not. None: it is only locked for now

    void Created() override;
    void Update() override;

protected:
    virtual void OnClick() = 0;
    void SetTip(std::string_view localizationTag);  // what it tells a mouse from now on, if it tells anything
    void SetLimit(bool isReached, const char* words, const char* otherwise);  // the same, and to who presses it in vain
    Engine::Button& GetButton() const { return GetNode().Require<Engine::Button>(); }
};

}  // namespace Gushmere::Client
