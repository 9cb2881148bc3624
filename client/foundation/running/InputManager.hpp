#pragma once
#include <initializer_list>
#include <string_view>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "engine/input/InputAction.hpp"

// The player's actions, independent of the keys or buttons that trigger them:
//
//   const InputManager& input = *InputManager::Instance();
//   if (input.Cancel.WasPressed) ...        // in this frame; set before anything else runs
namespace Gushmere::Client {

class InputManager;

// An action and its key bindings. Bindings can be changed at any time, but aren't stored.
class PlayerAction : public Engine::InputAction {
public:
    PlayerAction(InputManager& manager, std::string_view name, std::initializer_list<Engine::Key> bindings);
    const std::string_view Name;
    void AddBinding(Engine::Key key) { Keys.push_back(key); }  // for other editions
    // Returns the keys, followed by the mouse buttons. Widgets show only the first binding.
    std::vector<Engine::Key> GetBindings() const;
    void ClearBindings() { Keys.clear(); }  // for other editions
};

struct PlayerScrollAction {
    float Value = 0;  // how far the mouse wheel was turned up in this frame
};

class InputManager : public Singleton<InputManager> {
public:
    using Key = Engine::Key;
    InputManager();

    std::vector<PlayerAction*> Actions;  // all actions that are declared in this class
    // Finds an action by the name that layouts use, such as "TogglePause". Returns null for an empty name, throws for
    // an unknown one.
    PlayerAction* FindAction(std::string_view name);
    // Some keys are bound to two actions. They don't conflict, because each screen uses only some actions.
    PlayerAction TogglePause{*this, "TogglePause", {Key::Space}};
    PlayerAction BuyDowser{*this, "BuyDowser", {Key::D, Key::Digit3}};
    PlayerAction BuyWagon{*this, "BuyWagon", {Key::W, Key::Digit6}};
    PlayerAction BuyWagonUpgrade{*this, "BuyWagonUpgrade", {}};
    PlayerAction BuyMole{*this, "BuyMole", {Key::M, Key::Digit2}};
    PlayerAction BuyRig{*this, "BuyRig", {Key::R, Key::Digit4}};
    PlayerAction BuyDynamite{*this, "BuyDynamite", {Key::E}};
    PlayerAction BuySilo{*this, "BuySilo", {Key::S, Key::Digit5}};
    PlayerAction BuyRefinery{*this, "BuyRefinery", {Key::U}};
    PlayerAction BuyScanner{*this, "BuyScanner", {Key::C, Key::Digit1}};
    PlayerAction PlaceDynamite{*this, "PlaceDynamite", {Key::E}};
    PlayerAction ToggleDeepmodeValve{*this, "ToggleDeepmodeValve", {Key::V}};
    PlayerAction SpeedUp{*this, "SpeedUp", {Key::X}};
    PlayerAction SpeedUpFast{*this, "SpeedUpFast", {Key::B}};
    PlayerAction DeepModeScrollUp{*this, "DeepModeScrollUp", {Key::W, Key::Up}};
    PlayerAction DeepModeScrollDown{*this, "DeepModeScrollDown", {Key::S, Key::Down}};
    PlayerAction OpenFinances{*this, "OpenFinances", {Key::F}};
    PlayerAction Confirm{*this, "Confirm", {Key::MouseLeft}};  // any finger on the screen also triggers this action
    PlayerAction Cancel{*this, "Cancel", {Key::MouseRight, Key::Escape, Key::Space}};
    PlayerAction CheatGroundLevel{*this, "CheatGroundLevel", {Key::G}};  // a cheat for developers
    PlayerScrollAction CompanyScroll;

    // Raised for each finger that was lifted in this frame, and for the mouse button, before widgets are notified.
    Base::Event<InputManager, Engine::Touch> OnTapRelease;

private:
    void Read(Engine::App& app);
    Base::Subscription reading;
};

}  // namespace Gushmere::Client
