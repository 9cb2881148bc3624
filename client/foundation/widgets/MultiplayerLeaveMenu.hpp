#pragma once
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Asks whether the player really leaves a game that others are playing; the way out opens after some seconds only.
class MultiplayerLeaveMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, description), (Engine::Child<Engine::Button>, toMenuButton),
                     (Engine::Child<Engine::Button>, toGameButton),
                     (Engine::Child<Engine::Image>, unlockProgressImage),  // fills until the way is open
                     (float, buttonLockTimer, 5))                          // real seconds

    void TimedLeaveLock();
    void Created() override { unlockProgressImage->GetNode().SetActive(false); }
    void Update() override;

private:
    double startTime = 0, unlocksAt = 0;
    bool isLocked = false;
};

}  // namespace Gushmere::Client
