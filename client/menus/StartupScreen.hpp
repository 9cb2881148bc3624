#pragma once
#include "client/menus/ServerConnection.hpp"
#include "client/menus/Splash.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The game's first scene: who made it, while it connects, and then the way in. A touch skips the names.
class StartupScreen : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Splash>, splash),  // covers the menu's picture
                     (Engine::Child<Engine::Node>, loadingObject), (Engine::Child<Engine::Button>, startButton),
                     (Engine::Child<Engine::Button>, serverButton),  // which one is asked; a touch changes it
                     (Engine::Child<Engine::Button>, accountButton), (Engine::Child<Engine::Button>, helpButton),
                     (Engine::Child<Engine::Button>, ageReminderButton))

    void Created() override;
    void Start() override;
    void Update() override;

private:
    void Refresh();

    Engine::Handle<ServerConnection> connection;
};

}  // namespace Gushmere::Client
