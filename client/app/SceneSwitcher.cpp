#include "client/app/SceneSwitcher.hpp"

#include "client/app/LevelWords.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

Engine::Scene& SceneSwitcher::LoadLevel() {
    Engine::App& app = GetRunningApp();
    for (Engine::Scene* scene : app.GetScenes()) {
        if (scene != &app.GetOverlay()) scene->Close();
    }
    return app.OpenScene("level");
}

bool SceneSwitcher::ContinueSingleGame() {
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::SingleGame);
    if (!save || !save->LevelProgressData) return false;
    ResumedLevel = save->LevelProgressData;
    LevelGenInput = ResumedLevel->SingleGameLevelInput;
    LoadLevel();
    return true;
}

void SceneSwitcher::FinishLevel(const Level& level) {
    const double earned = level.Stats ? level.Stats->CalcMoneyEarned() : level.Data().Money.Double();
    GlobalPopupConfig config;
    config.HeaderText = Localization::GetString("level_finished_header");
    config.BodyText =
        Localization::GetString("level_finished_body", {"amount", FormatCurrencyDisplayStringSymbol(earned)});
    config.OkButtonText = Localization::GetString("level_next");
    config.HasOkButton = true;
    config.PopupClosedCallback = {Engine::NoOwner, [] {
                                      SceneSwitcher& next = *Instance();
                                      next.LevelGenInput =
                                          MakeLevelInput(next.LevelGenInput ? next.LevelGenInput->Seed + 1 : 1);
                                      next.LoadLevel();
                                  }};
    GlobalPopup::Display(std::move(config));
}

}  // namespace Gushmere::Client
