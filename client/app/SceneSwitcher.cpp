#include "client/app/SceneSwitcher.hpp"

#include <stdexcept>
#include <utility>

#include "client/app/LoadingScreenManager.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/looks/Lifetimes.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

void HandOver::ContinueLevel(std::shared_ptr<ReplayData> left, int estateCost) {
    StartMode = LevelStartMode::ContinueLevel;
    levelProgressReplay = std::move(left);
    EstateCost = estateCost;
}

bool HandOver::PrepareLevel() {
    if (auto left = levelProgressReplay.Take()) leftLevel = std::make_shared<LeftLevel>(std::move(*left), EstateCost);
    return !leftLevel || leftLevel->Prepare();
}

std::shared_ptr<LeftLevel> HandOver::TakeLeftLevel() {
    PrepareLevel();
    if (!leftLevel) throw std::logic_error("The unfinished level is missing.");
    return std::exchange(leftLevel, nullptr);
}

void HandOver::Watch(std::vector<LevelCommand> commands, int replayVersion) {
    StartMode = LevelStartMode::Watch;
    ReplayCommands = std::move(commands);
    ReplayVersion = replayVersion;
}

void SceneSwitcher::Reset(const GameKind& kind) {
    HandOver = {};
    HandOver.Kind = kind;
}

void SceneSwitcher::LoadSceneWithLoadingScreen(std::string_view name) {
    if (GetRunningApp().FindScene(name)) return;
    CloseScenes(name);
    LoadingScreenManager::Instance().Load(std::string(name));
}

// Closes all scenes before the scene `next` is opened. Opening the menu or the start screen also ends the current game,
// so that its save can be synchronised with other devices. The campaign is closed in the next frame, because the
// closing scenes still use it. Opening any other scene ends the menu's music.
void SceneSwitcher::CloseScenes(std::string_view next) {
    Engine::App& app = GetRunningApp();
    if (next == MenuSceneName || next == StartupSceneName) {
        Reset();
        app.MainThread.Post([this] {
            if (!HandOver.Kind.IsCampaign()) CampaignManager::Instance()->CloseCampaign();
        });
    } else {
        app.Audio.Stop(std::exchange(menuMusic, 0), 1);
    }
    for (Engine::Scene* scene : app.GetScenes()) {
        if (scene == &app.GetOverlay() || scene->IsClosing()) continue;
        if (scene->IsActive() && !scene->Target) PreviousScene = scene->GetName();
        // Synchronises the saves whenever the player leaves a town or a level, so that other devices get the latest
        // progress.
        const bool isGame = scene->GetName() == TownSceneName || scene->GetName() == LevelSceneName;
        if (isGame && CloudSaver::HasInstance()) app.MainThread.Post([] { CloudSaver::Instance()->WriteCloud(); });
        scene->Close();
    }
}

Engine::Scene& SceneSwitcher::LoadScene(std::string_view name) {
    CloseScenes(name);
    LoadingScreenManager::Deactivate();
    EmergeFromDark(GetRunningApp());
    return GetRunningApp().OpenScene(name);
}

void SceneSwitcher::LoadStartupScreen(bool showStartupSequence) {
    ShowStartupSequence = showStartupSequence;
    LoadScene(StartupSceneName);
}

void SceneSwitcher::LoadMenu(Client::MenuState menuState) {
    MenuState = menuState;
    const GameType left = HandOver.Kind.Type;
    OpensDrillfest = left == GameType::Drillfest ||
                     (left == GameType::Campaign && CampaignManager::Instance()->DrillfestChallenge() != nullptr);
    LoadSceneWithLoadingScreen(MenuSceneName);
}

void SceneSwitcher::PlayMenuMusic() {
    Engine::Audio& audio = GetRunningApp().Audio;
    if (!audio.IsPlaying(menuMusic)) menuMusic = audio.Play(audio.GetSound("music/main_menu"), {.Loops = true});
}

// Clears HandOver before the town opens. Only keeps how the player arrives there, and which page to open after a
// recording.
void SceneSwitcher::EnterTown(GameType type) {
    Client::HandOver town;
    town.Kind = {type};
    town.PreReplayMenuState = std::move(HandOver.PreReplayMenuState);
    town.Town = std::move(HandOver.Town);
    HandOver = std::move(town);
}

void SceneSwitcher::BackToTown() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.ReopenBonusIsland();
    if (HasReplay()) {  // the report must show the campaign's level again, not the recording's
        DeepModeLevelStats.reset();
        LevelStats.reset();
        if (campaigns.CampaignSave) LevelStats = campaigns.CampaignSave->LastLevelStats;
    }
    EnterTown(campaigns.IsOnline() ? GameType::OnlineCampaign : GameType::Campaign);
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    if (HandOver.Kind.IsOnlineCampaign() && online.LoadCampaign) {
        // Requests the latest state from the server, since other players may have continued in the meantime.
        online.LoadCampaign(campaigns.MultiplayerGameID, online.CampaignServerUrl, online.QueueType, online.UserNameMap)
            .Catch(Engine::NoOwner, [this](const std::exception& error) {
                DisplayRefusal(error);
                LoadMenu(MenuState::MULTIPLAYER);
            });
        return;
    }
    LoadSceneWithLoadingScreen(TownSceneName);
}

void SceneSwitcher::LeaveFirstLesson() {
    CampaignManager::Instance()->CampaignSave.value().TutorialData.IsInitialTutorial = false;
    BackToTown();
}

Engine::Scene& SceneSwitcher::LoadLevel() { return LoadScene(LevelSceneName); }

bool SceneSwitcher::ContinueSingleGame(const GameKind& kind) {
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(kind.GetSaveType());
    if (!save || !save->LevelProgressData) return false;
    const LevelProgressData& progress = *save->LevelProgressData;
    Reset(kind);
    HandOver.Kind.DeepMode = progress.IsDeepMode;
    HandOver.LevelGenInput = progress.SingleGameLevelInput;
    HandOver.DeepModeLevelGenInput = progress.DeepModeLevelGenInput;
    HandOver.TenantLevelInput = progress.TenantLevelInput;
    auto left = progress.ToRecording();
    HandOver.LevelConfig = left->Configuration;
    HandOver.ContinueLevel(std::move(left), progress.EstateCost);
    LoadSceneWithLoadingScreen(LevelSceneName);
    return true;
}

void SceneSwitcher::FinishLevel(const Level& level) {
    if (!level.Stats && !level.DeepModeStats) return CloseExcerpt();
    HandOver.Town.HasPlayed = HandOver.Kind.IsCampaign() && !HasReplay();
    HandOver.EstateCost = level.Data().EstatePrice;  // for the report
    LevelStats.reset();
    DeepModeLevelStats.reset();
    if (level.Stats) LevelStats = *level.Stats;
    if (level.DeepModeStats) DeepModeLevelStats = *level.DeepModeStats;
    if (!std::exchange(HandOver.SkipLevelExcerpt, false)) return LoadExcerpt(false);
    if (HasReplay() && HandOver.PreReplayMenuState) return HandleReplayReturn();
    CloseExcerpt();
}

void SceneSwitcher::LoadExcerpt(bool isTotal) {
    isExcerptTotal = isTotal;
    LoadScene(ExcerptSceneName);
}

void SceneSwitcher::CloseExcerpt() {
    if (HandOver.Kind.IsCampaign()) return BackToTown();
    if (HasReplay() && HandOver.PreReplayMenuState) return HandleReplayReturn();
    BackToMenu();
}

void SceneSwitcher::HandleReplayReturn() {
    auto page = HandOver.PreReplayMenuState.Take();
    if (!page) return;
    if (page->type == MenuReplayState::CHALLENGE_MENU) return LoadMenu(Client::MenuState::START);
    const bool isProfile = page->type == MenuReplayState::PROFILE_MENU;
    if (isProfile && page->profileMenuOpenedFrom == ProfileMenuOpenedFrom::MP_TOWN) {
        HandOver.PreReplayMenuState = std::move(page);
        return BackToTown();
    }
    LoadMenu(page->IsFromLeaderboard() ? Client::MenuState::CHALLENGE : Client::MenuState::MULTIPLAYER);
    HandOver.PreReplayMenuState = std::move(page);  // makes the menu open the page where the recording was chosen
}

void SceneSwitcher::StoreReplay(const Gushmere::LevelGenInput& input, const Gushmere::LevelConfig& rules,
                                std::vector<LevelCommand> commands, int estateCost) {
    HandOver.LevelGenInput = input;
    HandOver.TenantLevelInput = Gushmere::TenantLevelInput{};
    HandOver.LevelConfig = rules;
    HandOver.EstateCost = estateCost;
    HandOver.Watch(std::move(commands), HandOver.ReplayVersion);
}

}  // namespace Gushmere::Client
