#pragma once
#include <string>

#include "client/foundation/popups/GlobalPopup.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The game's first scene: who made it, and meanwhile version, login and saves. A touch skips the names. Nobody is kept
// from his own campaigns by a server that doesn't answer.
class StartupScreen : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, healtyGamingDisplayTime, 2), (float, slideInTime, 0.5f), (float, splashDisplayTime, 1),
                     (float, splashFadeTime, 0.3f), (Engine::Child<Engine::Node>, splash),  // covers the menu's picture
                     (Engine::Child<Engine::Node>, healthyGaming), (Engine::Child<Engine::Node>, brackwellLogo),
                     (Engine::Child<Engine::Node>, brackwellDot), (Engine::Child<Engine::Node>, halvaneLogo),
                     (Engine::Child<Engine::Node>, loadingObject), (Engine::Child<Engine::Button>, startButton),
                     (Engine::Child<Engine::Button>, serverButton),  // which one is asked; a touch changes it
                     (Engine::Child<Engine::Button>, accountButton), (Engine::Child<Engine::Button>, helpButton),
                     (Engine::Child<Engine::Button>, ageReminderButton))

    // Opens this screen later for another server.
    static void AskForAnotherServer();

    void Created() override;
    void Start() override;
    void Update() override;

private:
    Engine::Routine ShowSplash();
    Engine::Routine Slide(Engine::Handle<Engine::Node> thing, Engine::Vec2 from, float fromAngle);
    Engine::Routine Fade(Engine::Handle<Engine::Node> thing, float to);
    Engine::Routine ShowNotice(Engine::Handle<Engine::Node> notice, float seconds);
    void EndSplash();
    void Refresh();

    // What stands between the player and the start button: version, login, saves. Choosing another server begins anew.
    void Connect();
    Engine::Routine ConnectToServer();
    void TellFailure(const char* textKey);
    void UseInside();
    void ChooseServer();
    void AskForServer(GlobalPopupConfig popup);  // with the address as it is, to be corrected
    void UseServer(const GlobalPopupOutput& output);

    bool isSplashOver = false, isConnected = false;
    bool comesFromMenu = false;  // for another server, and hasn't chosen one yet
    Engine::RoutineHandle playing, connecting;
};

std::string NameServer();  // the one that is asked, for its button

}  // namespace Gushmere::Client
