#pragma once
#include "client/menus/Splash.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The game's first scene: the opening titles while the game connects, then the start button. A click skips the titles.
class StartupScreen : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Splash>, splash),  // the opening titles, which cover the menu's picture
                     (Engine::Child<Engine::Node>, loadingObject), (Engine::Child<Engine::Button>, startButton),
                     // serverButton: shows the current server, and lets the player change it
                     (Engine::Child<Engine::Button>, serverButton), (Engine::Child<Engine::Button>, accountButton),
                     (Engine::Child<Engine::Button>, helpButton), (Engine::Child<Engine::Button>, ageReminderButton),
                     (Engine::Child<Engine::Node>, legalPlate))  // the texts that the law requires in mainland China

    void Created() override;
    void Start() override;
    void Update() override;

private:
    void Refresh();
};

}  // namespace Gushmere::Client
