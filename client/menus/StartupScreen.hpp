#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

struct CloudConflict;

// The game's first scene: who made it, and meanwhile version, login and saves. A touch skips the names. Nobody is kept
// from his own campaigns by a server that doesn't answer.
class StartupScreen : public Engine::Component {
public:
#define STARTUP_SCREEN_FIELDS(F)                                                                    \
    F(float, healtyGamingDisplayTime, 2)                                                            \
    F(float, slideInTime, 0.5f)                                                                     \
    F(float, splashDisplayTime, 1)                                                                  \
    F(float, splashFadeTime, 0.3f)                                                                  \
    F(Engine::Child<Engine::Node>, splash, {}) /* covers the menu's picture */                      \
    F(Engine::Child<Engine::Node>, healthyGaming, {})                                               \
    F(Engine::Child<Engine::Node>, brackwellLogo, {})                                               \
    F(Engine::Child<Engine::Node>, brackwellDot, {})                                                \
    F(Engine::Child<Engine::Node>, halvaneLogo, {})                                                 \
    F(Engine::Child<Engine::Node>, loadingObject, {})                                               \
    F(Engine::Child<Engine::Button>, startButton, {})                                               \
    F(Engine::Child<Engine::Button>, serverButton, {}) /* which one is asked; a touch changes it */ \
    F(Engine::Child<Engine::Button>, ageReminderButton, {})
    GUSHMERE_FIELDS(STARTUP_SCREEN_FIELDS)
#undef STARTUP_SCREEN_FIELDS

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
    Engine::Routine LogIn();
    Engine::Routine SyncSaves();
    // Whether the player agrees. Waits as long as he thinks.
    Engine::Promise<bool> Ask(GlobalPopupConfig popup);
    void TellFailure(const char* textKey);
    void UseInside();
    void ChooseServer();
    void AskForServer(GlobalPopupConfig popup);  // with the address as it is, to be corrected
    void UseServer(const GlobalPopupOutput& output);

    bool isSplashOver = false, isConnected = false;
    Engine::RoutineHandle playing, connecting;
};

}  // namespace Gushmere::Client
