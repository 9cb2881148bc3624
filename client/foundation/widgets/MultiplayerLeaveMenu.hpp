#pragma once
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Asks for confirmation before leaving a game with other players. The button for leaving is disabled for the first
// seconds.
class MultiplayerLeaveMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, description), (Engine::Child<Engine::Button>, toMenuButton),
                     (Engine::Child<Engine::Button>, toGameButton),
                     // Shows how much of the waiting time has passed. After this time, the player may leave.
                     (Engine::Child<Engine::Image>, unlockProgressImage),
                     (float, buttonLockTimer, 5))  // how long the button is disabled, in seconds of real time

    void TimedLeaveLock();
    void Created() override { unlockProgressImage->GetNode().SetActive(false); }
    void Update() override;

private:
    double startTime = 0, unlocksAt = 0;
    bool isLocked = false;
};

}  // namespace Gushmere::Client
