#pragma once
#include <initializer_list>
#include <string_view>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "engine/input/InputAction.hpp"

// What the player wants, whatever key or button means it:
//
//   const InputManager& input = *InputManager::Instance();
//   if (input.Cancel.WasPressed) ...        // in this frame; set before anything else runs
namespace Gushmere::Client {

class InputManager;

// Bindings may change at any time; they aren't stored.
class PlayerAction : public Engine::InputAction {
public:
    PlayerAction(InputManager& manager, std::string_view name, std::initializer_list<Engine::Key> bindings);
    const std::string_view Name;
    void AddBinding(Engine::Key key) { Keys.push_back(key); }
    // Keys first, then mouse buttons. A button shows the first one.
    std::vector<Engine::Key> GetBindings() const;
    void ClearBindings() { Keys.clear(); }
};

struct PlayerScrollAction {
    float Value = 0;  // how far the wheel was turned up in this frame
};

class InputManager : public Singleton<InputManager> {
public:
    using Key = Engine::Key;
    InputManager();

    std::vector<PlayerAction*> Actions;  // all of these
    // Finds an action by its name below, as layouts give it. Returns null for an empty name, throws for an unknown one.
    PlayerAction* FindAction(std::string_view name);
    // Some keys mean two things; each screen reads what it offers.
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
    PlayerAction Confirm{*this, "Confirm", {Key::MouseLeft}};  // or any finger
    PlayerAction Cancel{*this, "Cancel", {Key::MouseRight, Key::Escape, Key::Space}};
    PlayerAction CheatGroundLevel{*this, "CheatGroundLevel", {Key::G}};  // for developers
    PlayerScrollAction CompanyScroll;

    // Once for each finger that was lifted in this frame, the mouse's as well; before the widget under it hears of it.
    Base::Event<InputManager, Engine::Touch> OnTapRelease;

private:
    void Read(Engine::App& app);
    Base::Subscription reading;
};

}  // namespace Gushmere::Client
