#include "client/app/SceneSwitcher.hpp"

#include <utility>

#include "client/app/LoadingScreenManager.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/AreaDefinition.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Who comes back to an online campaign may find that it has moved to another server. Without one nobody can play it.
SceneSwitcher::SceneSwitcher()
    : focusGained(GetRunningApp().FocusGained.Subscribe([this](auto&, auto&) {
          if (!Kind.IsOnlineCampaign()) return;
          CampaignManager& campaigns = *CampaignManager::Instance();
          if (campaigns.MultiplayerGameID == -1) return;
          MultiplayerCampaign::Instance()
              ->FindServer(campaigns.MultiplayerGameID)
              .Catch(Engine::NoOwner, [](const std::exception&) {});
      })),
      requestFailed(MultiplayerCampaign::Instance()->RequestFailed.Subscribe([this](auto&, int game) {
          if (Kind.IsOnlineCampaign() && game == CampaignManager::Instance()->MultiplayerGameID) {
              LoadMenu(MenuState::MULTIPLAYER);
          }
      })) {}

const GameKind& GameKind::Now() { return SceneSwitcher::Instance()->Kind; }

SingleGameSaveType GameKind::GetSaveType() const {
    switch (Type) {
        case GameType::Challenge:
            return SingleGameSaveType::WeeklyChallenge;
        case GameType::Drillfest:
            return SingleGameSaveType::DrillfestChallenge;
        case GameType::OnlineGame:
            return SingleGameSaveType::MultiplayerSingleGame;
        default:
            return SingleGameSaveType::SingleGame;
    }
}

GameKind GameKind::OfSave(SingleGameSaveType type) {
    for (const GameType known : {GameType::Challenge, GameType::Drillfest, GameType::OnlineGame}) {
        if (GameKind{known}.GetSaveType() == type) return {known};
    }
    return {GameType::SingleGame};
}

void SceneSwitcher::Reset(const GameKind& kind) {
    Kind = kind;
    ReplayCommands.clear();
    ReplayVersion = -1;
    LevelConfig.reset();
    EstateCost = 0;
    levelProgressReplay.reset();
}

void SceneSwitcher::LoadSceneWithLoadingScreen(std::string_view name) {
    if (name == MenuSceneName) Reset();
    if (GetRunningApp().FindScene(name)) return;
    CloseScenes();
    LoadingScreenManager::Instance().Load(std::string(name));
}

void SceneSwitcher::CloseScenes() {
    Engine::App& app = GetRunningApp();
    for (Engine::Scene* scene : app.GetScenes()) {
        if (scene == &app.GetOverlay() || scene->IsClosing()) continue;
        if (scene->IsActive() && !scene->Target) PreviousScene = scene->GetName();
        scene->Close();
    }
}

Engine::Scene& SceneSwitcher::LoadScene(std::string_view name) {
    CloseScenes();
    LoadingScreenManager::Deactivate();
    return GetRunningApp().OpenScene(name);
}

void SceneSwitcher::LoadMenu(Client::MenuState menuState) {
    MenuState = menuState;
    LoadSceneWithLoadingScreen(MenuSceneName);
}

void SceneSwitcher::BackToTown() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.TakeBackBonusIsland();
    levelProgressReplay.reset();
    if (HasReplay()) {  // somebody else's, of another kind of game
        ReplayCommands.clear();
        DeepModeLevelStats.reset();
        LevelStats.reset();
        if (campaigns.CampaignSave) LevelStats = campaigns.CampaignSave->LastLevelStats;
    }
    Kind = {campaigns.MultiplayerGameID == -1 ? GameType::Campaign : GameType::OnlineCampaign};
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    if (Kind.IsOnlineCampaign() && online.LoadCampaign) {
        // What the others did meanwhile is asked for again.
        online.LoadCampaign(campaigns.MultiplayerGameID, online.CampaignServerUrl, online.QueueType, online.UserNameMap)
            .Catch(Engine::NoOwner, [this](const std::exception& error) {
                TellRefusal(error);
                LoadMenu(MenuState::MULTIPLAYER);
            });
        return;
    }
    LoadSceneWithLoadingScreen(TownSceneName);
}

void SceneSwitcher::LeaveFirstLesson() {
    CampaignManager::Instance()->CampaignSave.value().TutorialData.IsInitialTutorial = false;
    showTownMsgs = true;
    BackToTown();
}

Engine::Scene& SceneSwitcher::LoadLevel() { return LoadScene(LevelSceneName); }

// Of a level that an older version left outside campaigns: the menu's lands come with the inventions of their area, the
// start's without.
static LevelConfig GetRulesOfFormerLevel(const LevelProgressData& progress) {
    const std::string& province = progress.IsDeepMode ? progress.DeepModeLevelGenInput.value().Province
                                                      : progress.SingleGameLevelInput.value().Province;
    constexpr int LandOfTheMenu = 1;  // stood in place of the occasion
    const AreaDefinition* area = FindIn(AreaDefinitions::Get(), &AreaDefinition::provinceName, province);
    if (progress.Occasion != LandOfTheMenu || !area) return GetUsualRules(progress.IsDeepMode);
    const auto campaign = area->GetCampaign();
    LevelConfig rules = area->GetLevelConfig(campaign, area->IsDeepMode);
    SceneSwitcher::ApplyUpgrades(rules, area->GetStartingUpgrades(campaign));
    return rules;
}

bool SceneSwitcher::ContinueSingleGame(SingleGameSaveType type) {
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(type);
    if (!save || !save->LevelProgressData) return false;
    const LevelProgressData& progress = *save->LevelProgressData;
    Reset(GameKind::OfSave(type));
    Kind.DeepMode = progress.IsDeepMode;
    EstateCost = progress.EstateCost;
    LevelGenInput = progress.SingleGameLevelInput;
    DeepModeLevelGenInput = progress.DeepModeLevelGenInput;
    TenantLevelInput = progress.TenantLevelInput;
    levelProgressReplay = progress.ToRecording([&] { return GetRulesOfFormerLevel(progress); });
    LevelConfig = levelProgressReplay->Configuration;
    LoadLevel();
    return true;
}

void SceneSwitcher::FinishLevel(const Level& level) {
    if (!level.Stats && !level.DeepModeStats) return CloseExcerpt();
    if (Kind.IsChallenge() || Kind.IsCampaign()) levelPlayed = true;
    LevelStats.reset();
    DeepModeLevelStats.reset();
    if (level.Stats) LevelStats = *level.Stats;
    if (level.DeepModeStats) DeepModeLevelStats = *level.DeepModeStats;
    showTownMsgs = true;
    if (!std::exchange(SkipLevelExcerpt, false)) return LoadExcerpt(false);
    if (HasReplay() && PreReplayMenuState) return HandleReplayReturn();
    CloseExcerpt();
}

void SceneSwitcher::LoadExcerpt(bool isTotal) {
    isExcerptTotal = isTotal;
    LoadScene(ExcerptSceneName);
}

void SceneSwitcher::CloseExcerpt() {
    if (Kind.IsCampaign()) {
        showTownMsgs = true;
        return BackToTown();
    }
    if (HasReplay() && PreReplayMenuState) return HandleReplayReturn();
    LoadMenu(Kind.IsMultiplayer() ? Client::MenuState::MULTIPLAYER : Client::MenuState::START);
}

void SceneSwitcher::HandleReplayReturn() {
    switch (PreReplayMenuState->type) {
        case MenuReplayState::CHALLENGE_MENU:
            PreReplayMenuState.reset();
            return LoadMenu(Client::MenuState::START);
        case MenuReplayState::LEADERBOARD:
            return LoadMenu(Client::MenuState::CHALLENGE);
        case MenuReplayState::PROFILE_MENU:
            switch (PreReplayMenuState->profileMenuOpenedFrom) {
                case ProfileMenuOpenedFrom::MP_TOWN:
                    return BackToTown();
                case ProfileMenuOpenedFrom::LEADERBOARD:
                    return LoadMenu(Client::MenuState::CHALLENGE);
                case ProfileMenuOpenedFrom::MP_MENU:
                    return LoadMenu(Client::MenuState::MULTIPLAYER);
            }
            return;
        case MenuReplayState::SINGLE_GAME_RECAP:
            return LoadMenu(Client::MenuState::MULTIPLAYER);
    }
}

void SceneSwitcher::ReplayReplay() { LoadSceneWithLoadingScreen(LevelSceneName); }

}  // namespace Gushmere::Client
