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

void SceneSwitcher::Take(const LevelInput& input, Gushmere::LevelConfig rules, Gushmere::TenantLevelInput tenant) {
    Reset();
    LevelGenInput.reset();
    DeepModeLevelGenInput.reset();
    DeepMode = std::holds_alternative<Gushmere::DeepModeLevelGenInput>(input);
    if (DeepMode) {
        DeepModeLevelGenInput = std::get<Gushmere::DeepModeLevelGenInput>(input);
    } else {
        LevelGenInput = std::get<Gushmere::LevelGenInput>(input);
    }
    LevelConfig = std::move(rules);
    TenantLevelInput = tenant;
}

void SceneSwitcher::TakeFromServer(ServerLevel level) {
    ApplyUpgradesToLevelConfig(level.Rules, level.UpgradeNames, level.CampaignName);
    Take(level.Input, std::move(level.Rules), {level.Dynamites});
}

void SceneSwitcher::Resume(const LevelProgressData& progress) {
    auto recording = std::make_shared<ReplayData>(DeepMode ? progress.ToReplayData(*LevelConfig, DeepModeLevelGenInput)
                                                           : progress.ToReplayData(*LevelConfig, LevelGenInput));
    recording->TenantLevelInput = TenantLevelInput;
    levelProgressReplay = std::move(recording);
    EstateCost = progress.EstateCost;
}

void SceneSwitcher::LoadLevel(const LevelInput& input, const Gushmere::LevelConfig& rules,
                              Gushmere::TenantLevelInput tenant) {
    Take(input, rules, tenant);
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadSingleGame() {
    Reset();
    IsSingleGame = true;
    RichPresence::GetProvider().SetStatusSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadSingleGame(const LevelInput& input, Gushmere::LevelConfig rules, Upgrades upgrades,
                                   Gushmere::TenantLevelInput tenant) {
    ApplyUpgrades(rules, upgrades);
    Take(input, std::move(rules), tenant);
    IsSingleGame = true;
    RichPresence::GetProvider().SetStatusSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadDrillfestLevel() {
    Reset();
    IsDrillfestChallenge = true;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadDrillfestLevel(const Gushmere::LevelGenInput& input, Gushmere::LevelConfig rules,
                                       Upgrades upgrades) {
    ApplyUpgrades(rules, upgrades);
    Take(input, std::move(rules), {});
    IsDrillfestChallenge = true;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadChallenge(const ServerLevel& level, int challengeID) {
    TakeFromServer(level);
    IsChallenge = true;
    ChallengeID = challengeID;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::ContinueChallenge(const LevelProgressData& progress, const ServerLevel& level, int challengeID) {
    TakeFromServer(level);
    Resume(progress);
    IsChallenge = true;
    ChallengeID = challengeID;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadMultiplayerSingleGame(const ServerLevel& level, Multiplayer::Models::QueueType queueType) {
    TakeFromServer(level);
    IsMultiplayer = true;
    QueueType = queueType;
    RichPresence::GetProvider().SetStatusMpSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::ContinueMultiplayerSingleGame(const LevelProgressData& progress, const ServerLevel& level,
                                                  Multiplayer::Models::QueueType queueType) {
    TakeFromServer(level);
    Resume(progress);
    IsMultiplayer = true;
    QueueType = queueType;
    RichPresence::GetProvider().SetStatusMpSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

// ---- Recordings

void SceneSwitcher::Watch(Recording recording) {
    ReplayCommands = std::move(recording.Commands);
    ReplayVersion = recording.ReplayVersion;
    EstateCost = recording.EstateCost;
    IsCampaign = recording.Info.IsCampaign();
    IsMultiplayer = recording.Info.IsMultiplayer();
    ReplayInfo = std::move(recording.Info);
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadReplay(Recording recording, const ServerLevel& level) {
    TakeFromServer(level);
    Watch(std::move(recording));
}

void SceneSwitcher::LoadReplay(Recording recording, const Gushmere::LevelGenInput& input, Gushmere::LevelConfig rules,
                               Upgrades upgrades, std::span<const Campaign::SaloonOffer> offers) {
    ApplyUpgrades(rules, upgrades);
    if (const auto* campaign = CampaignManager::Instance()->Campaign()) {
        Campaign::ApplyEdits(rules, Campaign::SaloonOffer::GetModifiers(offers, campaign->SaloonOffers));
    }
    Take(input, std::move(rules), {});
    Watch(std::move(recording));
}

void SceneSwitcher::LoadChallengeReplay(const Multiplayer::Models::GetChallengeReplay& replay,
                                        const Client::ReplayInfo& info) {
    const auto& given = replay.LevelInput;
    ServerLevel level{
        given.DeepMode ? LevelInput(given.ToDeepModeLevelGenInput()) : LevelInput(given.ToLevelGenInput()),
        FromJson<Gushmere::LevelConfig>(given.LevelConfig), given.Upgrades, given.Campaign, given.Dynamites};
    Recording recording{given.ReplayVersion, LevelCommandListFromBase64(replay.ReplayCommandsBase64), 0, info};
    TakeFromServer(std::move(level));
    IsChallenge = true;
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
                                  const std::string& saveName) {
    IsMultiplayer = false;
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(definition, DrawSeed(), tenant);
    campaigns.CurrentSaveName = saveName;
    LoadCampaign();
    AnalyticsFactory::Instance()->CustomEvent("start_campaign", "campaign_name", definition->Name);
}

void SceneSwitcher::ContinueCampaign(const std::string& saveName) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    if (!campaigns.LoadCampaign(saveName)) return;
    Reset();
    IsCampaign = true;
    LevelStats = campaigns.CampaignSave->LastLevelStats;
    levelProgressReplay = campaigns.TakeUpLevel();
    if (!levelProgressReplay) return LoadCampaign();
    DeepMode = campaigns.CampaignSave->LevelProgressData->IsDeepMode;
    EstateCost = campaigns.CampaignSave->LevelProgressData->EstateCost;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

// Tips mean nothing to somebody who has yet to see his first land.
void SceneSwitcher::LoadCampaignScene(std::string_view name) {
    if (!CampaignManager::Instance()->IsInitialTutorial()) return LoadSceneWithLoadingScreen(name);
    LoadScene(name);
}

void SceneSwitcher::LoadCampaign() {
    IsCampaign = true;
    IsMultiplayer = false;
    LoadCampaignScene(TownSceneName);
}

void SceneSwitcher::LoadTownMultiplayer() {
    if (CampaignManager::Instance()->MultiplayerGameID == -1) {
        throw std::logic_error(
            "Set multiplayer manager campaign ID before loading a multiplayer campaign. Did you call LoadCampaign?");
    }
    IsCampaign = IsMultiplayer = true;
    LoadSceneWithLoadingScreen(TownSceneName);
}

void SceneSwitcher::LoadCampaignEstate() {
    Reset();
    IsCampaign = true;
    LoadCampaignScene(LevelSceneName);
}

void SceneSwitcher::LoadCampaignDeepMode() {
    Reset();
    IsCampaign = DeepMode = true;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadCampaignEstateMultiplayer(const Gushmere::LevelGenInput& input, int estateCost) {
    Reset();
    LevelGenInput = input;
    TenantLevelInput.reset();
    IsCampaign = IsMultiplayer = true;
    EstateCost = estateCost;
    LoadSceneWithLoadingScreen(LevelSceneName);
}

}  // namespace Gushmere::Client
