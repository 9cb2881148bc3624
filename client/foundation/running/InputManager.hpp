#pragma once
#include <initializer_list>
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
    PlayerAction(InputManager& manager, std::initializer_list<Engine::Key> bindings);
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
    // By the name below, as layouts give it; null for none. Throws for a name that there isn't.
    PlayerAction* FindAction(std::string_view name);
    // Some keys mean two things; each screen reads what it offers.
    PlayerAction TogglePause{*this, {Key::Space}};
    PlayerAction BuyDowser{*this, {Key::D, Key::Digit3}};
    PlayerAction BuyWagon{*this, {Key::W, Key::Digit6}};
    PlayerAction BuyWagonUpgrade{*this, {}};
    PlayerAction BuyMole{*this, {Key::M, Key::Digit2}};
    PlayerAction BuyRig{*this, {Key::R, Key::Digit4}};
    PlayerAction BuyDynamite{*this, {Key::E}};
    PlayerAction BuySilo{*this, {Key::S, Key::Digit5}};
    PlayerAction BuyRefinery{*this, {Key::U}};
    PlayerAction BuyScanner{*this, {Key::C, Key::Digit1}};
    PlayerAction PlaceDynamite{*this, {Key::E}};
    PlayerAction ToggleDeepmodeValve{*this, {Key::V}};
    PlayerAction SpeedUp{*this, {Key::X}};
    PlayerAction SpeedUpFast{*this, {Key::B}};
    PlayerAction DeepModeScrollUp{*this, {Key::W, Key::Up}};
    PlayerAction DeepModeScrollDown{*this, {Key::S, Key::Down}};
    PlayerAction OpenFinances{*this, {Key::F}};
    PlayerAction Confirm{*this, {Key::MouseLeft}};  // or any finger
    PlayerAction Cancel{*this, {Key::MouseRight, Key::Escape, Key::Space}};
    PlayerAction CheatGroundLevel{*this, {Key::G}};  // for developers
    PlayerScrollAction CompanyScroll;

    // Once for each finger that was lifted in this frame, the mouse's as well; before the widget under it hears of it.
    Base::Event<InputManager, Engine::Touch> OnTapRelease;

private:
    void Read(Engine::App& app);
    Base::Subscription reading;
};

}  // namespace Gushmere::Client
