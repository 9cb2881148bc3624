#pragma once
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Asks whether the player really leaves a game that others are playing; the way out opens after some seconds only.
class MultiplayerLeaveMenu : public Engine::Component {
public:
#define MULTIPLAYER_LEAVE_MENU_FIELDS(F)                                                       \
    F(Engine::Child<Engine::Label>, description, {})                                           \
    F(Engine::Child<Engine::Button>, toMenuButton, {})                                         \
    F(Engine::Child<Engine::Button>, toGameButton, {})                                         \
    F(Engine::Child<Engine::Image>, unlockProgressImage, {}) /* fills until the way is open */ \
    F(float, buttonLockTimer, 5)                             /* real seconds */
    GUSHMERE_FIELDS(MULTIPLAYER_LEAVE_MENU_FIELDS)
#undef MULTIPLAYER_LEAVE_MENU_FIELDS

    void TimedLeaveLock();
    void Created() override { unlockProgressImage->GetNode().SetActive(false); }
    void Update() override;

private:
    double startTime = 0, unlocksAt = 0;
    bool isLocked = false;
};

}  // namespace Gushmere::Client
