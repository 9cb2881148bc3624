#pragma once
#include <functional>

#include "client/foundation/running/Singleton.hpp"
#include "engine/app/Guard.hpp"

namespace Gushmere::Client {

// The end of the game by the player's wish: the window's button, or a button in it.
class WayOut : public Singleton<WayOut> {
public:
    // What is open saves, as it does whenever the player turns away. Then he may have a question to answer.
    void Go() {
        Engine::App& app = GetRunningApp();
        Engine::Guarded("leaving the game", [&] { app.FocusLost.Raise(app, 0); });
        const auto leave = [&app] { app.Quit(); };
        Ask ? Ask(leave) : leave();
        if (app.IsRunning()) Engine::Guarded("staying in the game", [&] { app.FocusGained.Raise(app, 0); });
    }
    std::function<void(std::function<void()> leave)> Ask;
};

}  // namespace Gushmere::Client
