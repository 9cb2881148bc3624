#include "client/hud/GushmereButton.hpp"

#include <stdexcept>

#include "client/foundation/input/InputManager.hpp"

namespace Gushmere::Client {
namespace {

struct NamedAction {
    std::string_view Name;
    PlayerAction InputManager::*Action;
};
#define ACTION(name) \
    NamedAction { #name, &InputManager::name }
constexpr NamedAction Actions[] = {
    ACTION(TogglePause),   ACTION(BuyDowser),    ACTION(BuyWagon),           ACTION(BuyMole), ACTION(BuyRig),
    ACTION(BuySilo),       ACTION(BuyRefinery),  ACTION(BuyScanner),         ACTION(SpeedUp), ACTION(Cancel),
    ACTION(PlaceDynamite), ACTION(OpenFinances), ACTION(ToggleDeepmodeValve)};
#undef ACTION

}  // namespace

void GushmereButton::Created() {
    Listen(GetButton().Clicked, [this] { OnClick(); });
    for (const NamedAction& action : Actions) {
        if (action.Name == hotkey) Hotkey = &(InputManager::Instance()->*action.Action);
    }
    if (!Hotkey && !hotkey.empty()) throw std::runtime_error("there is no action \"" + hotkey + "\"");
}

void GushmereButton::Update() {
    if (Hotkey && Hotkey->WasReleased) GetButton().ClickByKey();
}

}  // namespace Gushmere::Client
