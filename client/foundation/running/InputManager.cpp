#include "client/foundation/running/InputManager.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/input/Input.hpp"

namespace Gushmere::Client {

PlayerAction::PlayerAction(InputManager& manager, std::string_view name, std::initializer_list<Engine::Key> bindings)
    : Name(name) {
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
    if (name.empty()) return nullptr;
    const auto found = std::ranges::find(Actions, name, &PlayerAction::Name);
    if (found != Actions.end()) return *found;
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
