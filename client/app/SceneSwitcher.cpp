#include "client/app/SceneSwitcher.hpp"

#include "client/app/LevelWords.hpp"
#include "client/hud/ReplayHud.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

Engine::Scene& SceneSwitcher::Open(const char* layout) {
    Engine::App& app = GetRunningApp();
    for (Engine::Scene* scene : app.GetScenes()) {
        if (scene != &app.GetOverlay()) scene->Close();
    }
    return app.OpenScene(layout);
}

SingleGameSaveType SceneSwitcher::GetSaveType() const {
    return IsChallenge            ? SingleGameSaveType::WeeklyChallenge
           : IsDrillfestChallenge ? SingleGameSaveType::DrillfestChallenge
           : IsMultiplayer        ? SingleGameSaveType::MultiplayerSingleGame
                                  : SingleGameSaveType::SingleGame;
}

void SceneSwitcher::Reset() {
    IsChallenge = IsDrillfestChallenge = IsMultiplayer = false;
    ReplayCommands.clear();
    ReplayVersion = -1;
    LevelConfig.reset();
    EstateCost = 0;
}

Engine::Scene& SceneSwitcher::LoadLevel() {
    Engine::Scene& scene = Open("level");
    if (HasReplay()) ReplayHud::Of(scene).Show(ReplayInfo);
    return scene;
}

bool SceneSwitcher::ContinueSingleGame(SingleGameSaveType type) {
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(type);
    if (!save || !save->LevelProgressData) return false;
    IsChallenge = type == SingleGameSaveType::WeeklyChallenge;
    IsDrillfestChallenge = type == SingleGameSaveType::DrillfestChallenge;
    IsMultiplayer = type == SingleGameSaveType::MultiplayerSingleGame;
    ReplayCommands.clear();
    ResumedLevel = save->LevelProgressData;
    LevelGenInput = ResumedLevel->SingleGameLevelInput;
    DeepModeLevelGenInput = ResumedLevel->DeepModeLevelGenInput;
    LoadLevel();
    return true;
}

void SceneSwitcher::FinishLevel(const Level& level) {
    LevelStats.reset();
    DeepModeLevelStats.reset();
    if (level.Stats) LevelStats = *level.Stats;
    if (level.DeepModeStats) DeepModeLevelStats = *level.DeepModeStats;
    if (!LevelStats && !DeepModeLevelStats) return CloseExcerpt();
    Open("report/excerpt");
}

void SceneSwitcher::CloseExcerpt() {
    const bool wasReplay = HasReplay();
    Reset();
    if (wasReplay && ContinueSingleGame()) return;
    LevelGenInput = MakeLevelInput(LevelGenInput ? LevelGenInput->Seed + 1 : 1);
    DeepModeLevelGenInput.reset();
    LoadLevel();
}

}  // namespace Gushmere::Client
