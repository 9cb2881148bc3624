#include "client/foundation/widgets/MultiplayerLeaveMenu.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MultiplayerLeaveMenu);

void MultiplayerLeaveMenu::TimedLeaveLock() {
    startTime = GetClock().Time;
    unlocksAt = GetClock().RealTime + buttonLockTimer;
    isLocked = true;
    toMenuButton->Interactable = false;
    unlockProgressImage->Fill = 0;
    unlockProgressImage->GetNode().SetActive(true);
}

void MultiplayerLeaveMenu::Update() {
    if (!isLocked) return;
    unlockProgressImage->Fill = static_cast<float>((GetClock().Time - startTime) / buttonLockTimer);
    if (GetClock().RealTime < unlocksAt) return;
    isLocked = false;
    toMenuButton->Interactable = true;
    unlockProgressImage->GetNode().SetActive(false);
}

}  // namespace Gushmere::Client
