#pragma once
#include <functional>

#include "client/foundation/running/Singleton.hpp"
#include "engine/app/Guard.hpp"

namespace Gushmere::Client {

// Quits the game when the player closes the window or presses the quit button.
class QuitButton : public Singleton<QuitButton> {
public:
    // Saves everything, as when the game loses focus, and quits. The player may be asked for confirmation first.
    void Go() {
        Engine::App& app = GetRunningApp();
        Engine::CallGuarded("leaving the game", [&] { app.FocusLost.Raise(app, 0); });
        const auto leave = [&app] { app.Quit(); };
        Ask ? Ask(leave) : leave();
        if (app.IsRunning()) Engine::CallGuarded("staying in the game", [&] { app.FocusGained.Raise(app, 0); });
    }
    std::function<void(std::function<void()> leave)> Ask;
};

}  // namespace Gushmere::Client
