#include <stdexcept>
#include <utility>

#include "client/app/LevelWords.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/publisher/RichPresence.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/records/Json.hpp"

// The ready-made roads into a level or a town. Each reads what it is given before it touches what stands: a bad record
// leaves the player where he is.
namespace Gushmere::Client {

using Social::RichPresence;

// ---- Rules

void SceneSwitcher::ApplyUpgrades(Gushmere::LevelConfig& rules, Upgrades upgrades) {
    for (const auto& upgrade : upgrades) Campaign::ApplyEdits(rules, upgrade.LevelConfigModifiers);
}

void SceneSwitcher::ApplyUpgradesToLevelConfig(Gushmere::LevelConfig& rules, std::string_view upgradeNames,
                                               const std::string& campaignName) {
    if (upgradeNames.empty()) return;
    const auto campaign = CampaignManager::Instance()->FindCampaign(campaignName);
    if (!campaign) throw std::invalid_argument("there is no campaign '" + campaignName + "'");
    const std::string wanted = "," + std::string(upgradeNames) + ",";
    for (const auto& upgrade : campaign->Upgrades) {
        if (wanted.find("," + upgrade.Name + ",") != std::string::npos) ApplyUpgrades(rules, {&upgrade, 1});
    }
}

// ---- Levels

void SceneSwitcher::Take(GameKind kind, const LevelInput& input, Gushmere::LevelConfig rules,
                         Gushmere::TenantLevelInput tenant) {
    kind.DeepMode = std::holds_alternative<Gushmere::DeepModeLevelGenInput>(input);
    Reset(kind);
    LevelGenInput.reset();
    DeepModeLevelGenInput.reset();
    if (kind.DeepMode) {
        DeepModeLevelGenInput = std::get<Gushmere::DeepModeLevelGenInput>(input);
    } else {
        LevelGenInput = std::get<Gushmere::LevelGenInput>(input);
    }
    LevelConfig = std::move(rules);
    TenantLevelInput = tenant;
}

void SceneSwitcher::TakeFromServer(const GameKind& kind, ServerLevel level) {
    ApplyUpgradesToLevelConfig(level.Rules, level.UpgradeNames, level.CampaignName);
    Take(kind, level.Input, std::move(level.Rules), {level.Dynamites});
}

void SceneSwitcher::Resume(const LevelProgressData& progress) {
    levelProgressReplay = progress.ToRecording([this] { return LevelConfig.value(); });
    EstateCost = progress.EstateCost;
}

void SceneSwitcher::LoadLevel(const LevelInput& input, const Gushmere::LevelConfig& rules,
                              Gushmere::TenantLevelInput tenant) {
    Take({}, input, rules, tenant);
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadSingleGame() {
    Reset({GameType::SingleGame});
    RichPresence::GetProvider().SetStatusSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadSingleGame(const LevelInput& input, Gushmere::LevelConfig rules, Upgrades upgrades,
                                   Gushmere::TenantLevelInput tenant) {
    ApplyUpgrades(rules, upgrades);
    Take({GameType::SingleGame}, input, std::move(rules), tenant);
    RichPresence::GetProvider().SetStatusSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadDrillfestLevel() {
    Reset({GameType::Drillfest});
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadDrillfestLevel(const Gushmere::LevelGenInput& input, Gushmere::LevelConfig rules,
                                       Upgrades upgrades) {
    ApplyUpgrades(rules, upgrades);
    Take({GameType::Drillfest}, input, std::move(rules), {});
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadChallenge(const ServerLevel& level, int challengeID) {
    TakeFromServer({.Type = GameType::Challenge, .ChallengeID = challengeID}, level);
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::ContinueChallenge(const LevelProgressData& progress, const ServerLevel& level, int challengeID) {
    TakeFromServer({.Type = GameType::Challenge, .ChallengeID = challengeID}, level);
    Resume(progress);
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadMultiplayerSingleGame(const ServerLevel& level, Multiplayer::Models::QueueType queueType) {
    TakeFromServer({.Type = GameType::OnlineGame, .QueueType = queueType}, level);
    RichPresence::GetProvider().SetStatusMpSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::ContinueMultiplayerSingleGame(const LevelProgressData& progress, const ServerLevel& level,
                                                  Multiplayer::Models::QueueType queueType) {
    TakeFromServer({.Type = GameType::OnlineGame, .QueueType = queueType}, level);
    Resume(progress);
    RichPresence::GetProvider().SetStatusMpSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

// ---- Recordings

void SceneSwitcher::Watch(Recording recording) {
    ReplayCommands = std::move(recording.Commands);
    ReplayVersion = recording.ReplayVersion;
    EstateCost = recording.EstateCost;
    ReplayInfo = std::move(recording.Info);
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadReplay(Recording recording, const ServerLevel& level) {
    TakeFromServer(recording.Info.GetKind(), level);
    Watch(std::move(recording));
}

void SceneSwitcher::LoadChallengeReplay(const Multiplayer::Models::GetChallengeReplay& replay,
                                        const Client::ReplayInfo& info) {
    const auto& given = replay.LevelInput;
    ServerLevel level{
        given.DeepMode ? LevelInput(given.ToDeepModeLevelGenInput()) : LevelInput(given.ToLevelGenInput()),
        FromJson<Gushmere::LevelConfig>(given.LevelConfig), given.Upgrades, given.Campaign, given.Dynamites};
    Recording recording{given.ReplayVersion, LevelCommandListFromBase64(replay.ReplayCommandsBase64), 0, info};
    TakeFromServer({GameType::Challenge}, std::move(level));
    AnalyticsFactory::Instance()->CustomEvent(
        "watch_challenge_replay", "challenge_start_date",
        std::to_string(std::chrono::system_clock::to_time_t(info.challengeStartTime)));
    Social::IRichPresence& presence = RichPresence::GetProvider();
    presence.SetStatusChallenge();
    presence.SetDetailParameter(Social::DetailParameter::Replay);
    presence.SetUsernameParameter(info.userName);
    Watch(std::move(recording));
}

// ---- Campaigns

void SceneSwitcher::BeginCampaign(const Campaign::CampaignPtr& definition, const std::string& tenant,
                                  const std::string& saveName, const DrillfestCampaignValues* drillfest) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(definition, DrawSeed(), tenant, drillfest);
    campaigns.CurrentSaveName = saveName;
    CloseScenes();  // also a town: it is another campaign's
    LoadCampaign();
    AnalyticsFactory::Instance()->CustomEvent("start_campaign", "campaign_name", definition->Name);
}

void SceneSwitcher::ContinueCampaign(const std::string& saveName) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    if (!campaigns.LoadCampaign(saveName)) return;
    Reset({GameType::Campaign});
    LevelStats = campaigns.CampaignSave->LastLevelStats;
    levelProgressReplay = campaigns.TakeUpLevel();
    if (!levelProgressReplay) return LoadCampaign();
    Kind.DeepMode = campaigns.CampaignSave->LevelProgressData->IsDeepMode;
    EstateCost = campaigns.CampaignSave->LevelProgressData->EstateCost;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

// Tips mean nothing to somebody who has yet to see his first land.
void SceneSwitcher::LoadCampaignScene(std::string_view name) {
    if (!CampaignManager::Instance()->IsInitialTutorial()) return LoadSceneWithLoadingScreen(name);
    LoadScene(name);
}

void SceneSwitcher::LoadCampaign() {
    Kind = {GameType::Campaign};
    LoadCampaignScene(TownSceneName);
}

void SceneSwitcher::LoadTownMultiplayer() {
    if (CampaignManager::Instance()->MultiplayerGameID == -1) {
        throw std::logic_error(
            "Set multiplayer manager campaign ID before loading a multiplayer campaign. Did you call LoadCampaign?");
    }
    Kind = {GameType::OnlineCampaign};
    LoadSceneWithLoadingScreen(TownSceneName);
}

void SceneSwitcher::LoadCampaignEstate() {
    Reset({GameType::Campaign});
    LoadCampaignScene(LevelSceneName);
}

void SceneSwitcher::LoadCampaignDeepMode() {
    Reset({.Type = GameType::Campaign, .DeepMode = true});
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadCampaignEstateMultiplayer(const Gushmere::LevelGenInput& input, Gushmere::LevelConfig rules,
                                                  int estateCost) {
    Take({GameType::OnlineCampaign}, input, std::move(rules), {});
    EstateCost = estateCost;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::ContinueCampaignMultiplayer() {
    Reset({GameType::OnlineCampaign});
    LoadSceneWithLoadingScreen(LevelSceneName);
}

}  // namespace Gushmere::Client
