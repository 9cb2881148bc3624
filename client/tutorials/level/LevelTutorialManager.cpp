/*
 * Attaches the lesson components to its own node when a level starts, if the campaign, replay and
 * skip checks allow it. Afterwards, each update with an active speech panel stores the current
 * tick, from which the time since the last speech is computed. The skip button finds the manager
 * through its scene and passes the click on.
 */
#include "client/tutorials/level/LevelTutorialManager.hpp"

#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/GushmereButton.hpp"
#include "client/level/RequireInScene.hpp"
#include "client/tutorials/level/BeginnerLands.hpp"
#include "client/tutorials/level/EventLessons.hpp"
#include "client/tutorials/level/UpgradeLessons.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LevelTutorialManager);

LevelTutorialManager& LevelTutorialManager::Of(Engine::Scene& scene) {
    return RequireInScene<LevelTutorialManager>(scene, "lesson");
}

bool LevelTutorialManager::Teaches() const {
    return GameKind::Now().Type == GameType::Campaign && !GetLevel().IsReplay &&
           !CampaignManager::Instance()->SkipTutorials();
}

void LevelTutorialManager::Start() {
    if (Teaches()) {
        Prepare();
    } else if (!GetLevel().IsReplay) {
        GetLevel().SetCalendarStopped(false);  // the skipped lesson may have stopped the calendar
    }
    GuyManager::Of(GetScene()).StartDequeue();
}

void LevelTutorialManager::Update() {
    // Overwritten for as long as a panel is active, so the time counts from its end, not its
    // beginning.
    if (GuyManager::Of(GetScene()).HasActivePanel()) lastWords = GetLevel().Data().CurrentTick;
}

double LevelTutorialManager::GetSecondsSinceSpeech() const {
    constexpr double Ever = 1e6;
    // Before any speech, lastWords is -1, and the huge result satisfies any ordinary minimum wait.
    if (lastWords < 0) return Ever;
    return (GetLevel().Data().CurrentTick - lastWords) * GetLevel().Config().TickDelay.Double();
}

void LevelTutorialManager::Prepare() {
    GetNode().Add<UpgradeLessons>();
    AddBeginnerLesson(GetNode());
    if (!CampaignManager::Instance()->IsInitialTutorial()) GetNode().Add<EventLessons>();
}

// Doesn't remove lessons that Prepare has already added, since Teaches is only checked in Start.
void LevelTutorialManager::SkipTutorials() {
    CampaignManager::Instance()->CampaignSave.value().TutorialData.SkipTutorials = true;
    SceneSwitcher::Instance()->LeaveFirstLesson();
}

class SkipTutorialButton : public GushmereButton {
    void OnClick() override { LevelTutorialManager::Of(GetScene()).SkipTutorials(); }
};
ENGINE_COMPONENT(SkipTutorialButton);

}  // namespace Gushmere::Client
