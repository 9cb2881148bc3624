#include "client/foundation/input/InputManager.hpp"

#include <algorithm>

namespace Gushmere::Client {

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

void InputManager::Read(Engine::App& app) {
    for (PlayerAction* action : Actions) action->Read(app);
    CompanyScroll.Value = app.Input.GetWheel().Y;
    if (!OnTapRelease) return;
    for (const Engine::Touch& touch : app.Input.GetTouches()) {
        if (touch.Phase == Engine::TouchPhase::Ended) OnTapRelease.Raise(*this, touch);
    }
}

}  // namespace Gushmere::Client
