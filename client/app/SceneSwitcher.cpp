#include "client/app/SceneSwitcher.hpp"

#include "client/app/LevelWords.hpp"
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

Engine::Scene& SceneSwitcher::LoadLevel() { return Open("level"); }

bool SceneSwitcher::ContinueSingleGame() {
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::SingleGame);
    if (!save || !save->LevelProgressData) return false;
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
    LevelGenInput = MakeLevelInput(LevelGenInput ? LevelGenInput->Seed + 1 : 1);
    DeepModeLevelGenInput.reset();
    LoadLevel();
}

}  // namespace Gushmere::Client
