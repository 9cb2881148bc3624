#include "client/foundation/running/InputManager.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/input/Input.hpp"

namespace Gushmere::Client {
namespace {

struct NamedAction {
    std::string_view Name;
    PlayerAction InputManager::*Action;
};
#define ACTION(name) \
    NamedAction { #name, &InputManager::name }
constexpr NamedAction NamedActions[] = {
    ACTION(TogglePause),     ACTION(BuyDowser),     ACTION(BuyWagon),     ACTION(BuyWagonUpgrade),
    ACTION(BuyMole),         ACTION(BuyRig),        ACTION(BuyDynamite),  ACTION(BuySilo),
    ACTION(BuyRefinery),     ACTION(BuyScanner),    ACTION(SpeedUp),      ACTION(SpeedUpFast),
    ACTION(Cancel),          ACTION(PlaceDynamite), ACTION(OpenFinances), ACTION(ToggleDeepmodeValve),
    ACTION(CheatGroundLevel)};
#undef ACTION

}  // namespace

PlayerAction::PlayerAction(InputManager& manager, std::initializer_list<Engine::Key> bindings) {
    Keys = bindings;
    manager.Actions.push_back(this);
}

std::vector<Engine::Key> PlayerAction::GetBindings() const {
    std::vector<Engine::Key> bindings = Keys;
    std::stable_partition(bindings.begin(), bindings.end(),
                          [](Engine::Key key) { return key < Engine::Key::MouseLeft; });
    return bindings;
}

InputManager::InputManager()
    : reading(GetRunningApp().FrameBegan.Subscribe([this](Engine::App& app, float) { Read(app); })) {}

PlayerAction* InputManager::FindAction(std::string_view name) {
    for (const NamedAction& action : NamedActions) {
        if (action.Name == name) return &(this->*action.Action);
    }
    if (name.empty()) return nullptr;
    throw std::runtime_error("there is no action \"" + std::string(name) + "\"");
}

void InputManager::Read(Engine::App& app) {
    for (PlayerAction* action : Actions) action->Read(app);
    CompanyScroll.Value = app.Input.GetWheel().Y;
    if (!OnTapRelease) return;
    for (const Engine::Touch& touch : app.Input.GetTouches()) {
        if (touch.Phase == Engine::TouchPhase::Ended) OnTapRelease.Raise(*this, touch);
    }
}

}  // namespace Gushmere::Client
