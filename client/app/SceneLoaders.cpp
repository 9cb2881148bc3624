#include <stdexcept>
#include <utility>

#include "client/app/LevelOptions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/multiplayer/LevelCheck.hpp"

// The functions of SceneSwitcher that open levels and towns. Each of them reads its input completely before changing
// anything, so that the player stays in the current scene if a record is invalid.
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
    Campaign::ApplyUpgrades(rules, upgradeNames, campaign->Upgrades);
}

// ---- Levels

static HandOver MakeLevel(GameKind kind, const SceneSwitcher::LevelInput& input, LevelConfig rules,
                          TenantLevelInput tenant) {
    kind.DeepMode = std::holds_alternative<DeepModeLevelGenInput>(input);
    HandOver level;
    level.Kind = kind;
    if (kind.DeepMode) {
        level.DeepModeLevelGenInput = std::get<DeepModeLevelGenInput>(input);
    } else {
        level.LevelGenInput = std::get<LevelGenInput>(input);
    }
    level.LevelConfig = std::move(rules);
    level.TenantLevelInput = tenant;
    return level;
}

static HandOver MakeLevel(const GameKind& kind, SceneSwitcher::ServerLevel given) {
    SceneSwitcher::ApplyUpgradesToLevelConfig(given.Rules, given.UpgradeNames, given.CampaignName);
    HandOver level = MakeLevel(kind, given.Input, std::move(given.Rules), {given.Dynamites});
    level.ReplayVersion = given.ReplayVersion;
    return level;
}

static HandOver MakeInterruptedLevel(const GameKind& kind, const SceneSwitcher::ServerLevel& given,
                                     const LevelProgressData& progress) {
    HandOver level = MakeLevel(kind, given);
    level.ContinueLevel(progress.ToRecording(), progress.EstateCost);
    return level;
}

static HandOver MakeRecordedLevel(const GameKind& kind, const SceneSwitcher::ServerLevel& given,
                                  SceneSwitcher::Recording recording) {
    HandOver level = MakeLevel(kind, given);
    level.Watch(std::move(recording.Commands), recording.ReplayVersion);
    level.EstateCost = recording.EstateCost;
    level.ReplayInfo = std::move(recording.Info);
    level.PreReplayMenuState = std::move(recording.Page);
    level.Town = {.IsSameVisit = true, .RecapOccasion = recording.RecapOccasion};
    return level;
}

void SceneSwitcher::Open(Client::HandOver level) {
    Reset();
    HandOver = std::move(level);
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadLevel(const LevelInput& input, const Gushmere::LevelConfig& rules,
                              Gushmere::TenantLevelInput tenant) {
    Open(MakeLevel({}, input, rules, tenant));
}

void SceneSwitcher::LoadSingleGame() {
    Reset({GameType::SingleGame});
    RichPresence::GetProvider().SetStatusSingleGame();
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadSingleGame(const LevelInput& input, Gushmere::LevelConfig rules, Upgrades upgrades,
                                   Gushmere::TenantLevelInput tenant) {
    ApplyUpgrades(rules, upgrades);
    RichPresence::GetProvider().SetStatusSingleGame();
    Open(MakeLevel({GameType::SingleGame}, input, std::move(rules), tenant));
}

void SceneSwitcher::LoadDrillfestLevel() {
    Reset({GameType::Drillfest});
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadDrillfestLevel(const Gushmere::LevelGenInput& input, Gushmere::LevelConfig rules,
                                       Upgrades upgrades) {
    ApplyUpgrades(rules, upgrades);
    Open(MakeLevel({GameType::Drillfest}, input, std::move(rules), {}));
}

SceneSwitcher::ServerLevel SceneSwitcher::ReadLevel(const Multiplayer::Models::GetChallengeLevelInput& level) {
    return {level.DeepMode ? LevelInput(level.ToDeepModeLevelGenInput()) : level.ToLevelGenInput(),
            ReadLevelRules(level.LevelConfig),
            level.Upgrades,
            level.Campaign,
            level.Dynamites,
            level.ReplayVersion};
}

void SceneSwitcher::LoadChallenge(const ServerLevel& level, int challengeID) {
    Open(MakeLevel({.Type = GameType::Challenge, .ChallengeID = challengeID}, level));
}

void SceneSwitcher::ContinueChallenge(const LevelProgressData& progress, const ServerLevel& level, int challengeID) {
    Open(MakeInterruptedLevel({.Type = GameType::Challenge, .ChallengeID = challengeID}, level, progress));
}

void SceneSwitcher::LoadMultiplayerSingleGame(const ServerLevel& level, const OnlineMatch& match) {
    Open(MakeLevel({.Type = GameType::OnlineGame, .Match = match}, level));
    RichPresence::GetProvider().SetStatusMpSingleGame();
}

void SceneSwitcher::ContinueMultiplayerSingleGame(const LevelProgressData& progress, const ServerLevel& level,
                                                  const OnlineMatch& match) {
    Open(MakeInterruptedLevel({.Type = GameType::OnlineGame, .Match = match}, level, progress));
    RichPresence::GetProvider().SetStatusMpSingleGame();
}

// ---- Recordings

void SceneSwitcher::LoadReplay(Recording recording, const ServerLevel& level) {
    const GameKind kind = recording.Info.GetKind();
    Open(MakeRecordedLevel(kind, level, std::move(recording)));
}

void SceneSwitcher::LoadChallengeReplay(const Multiplayer::Models::GetChallengeReplay& replay,
                                        const Client::ReplayInfo& info, const std::optional<PreReplayMenuState>& page) {
    const std::vector<LevelCommand> commands = Multiplayer::LevelCheck::Unpack(replay.ReplayCommandsBase64);
    Open(MakeRecordedLevel({GameType::Challenge}, ReadLevel(replay.LevelInput),
                           {replay.LevelInput.ReplayVersion, commands, 0, info, page}));
    AnalyticsFactory::Instance()->CustomEvent(
        "watch_challenge_replay", "challenge_start_date",
        std::to_string(std::chrono::system_clock::to_time_t(info.challengeStartTime)));
    Social::IRichPresence& presence = RichPresence::GetProvider();
    presence.SetStatusChallenge();
    presence.SetDetailParameter(Social::DetailParameter::Replay);
    presence.SetUsernameParameter(info.userName);
}

// ---- Campaigns

void SceneSwitcher::BeginCampaign(const Campaign::CampaignPtr& definition, const std::string& tenant,
                                  const std::string& saveName, const DrillfestCampaignValues* drillfest) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(definition, DrawSeed(), tenant, drillfest);
    campaigns.CurrentSaveName = saveName;
    SavefileHelper::Instance()->MakeRoomForCampaign(saveName);
    CloseScenes(TownSceneName);  // closes the current scenes, which may include another campaign's town
    Reset();
    LoadCampaign();
    AnalyticsFactory::Instance()->CustomEvent("start_campaign", "campaign_name", definition->Name);
}

void SceneSwitcher::ContinueCampaign(const std::string& saveName) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    if (!campaigns.LoadCampaign(saveName)) return;
    Reset({GameType::Campaign});
    LevelStats = campaigns.CampaignSave->LastLevelStats;
    auto left = campaigns.ResumeLevel();
    if (!left) {
        HandOver.Town.HasPlayed = campaigns.CampaignSave->IsYearNew;
        return LoadCampaign();
    }
    HandOver.Kind.DeepMode = campaigns.CampaignSave->LevelProgressData->IsDeepMode;
    HandOver.ContinueLevel(std::move(left), campaigns.CampaignSave->LevelProgressData->EstateCost);
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadCampaign() {
    EnterTown(GameType::Campaign);
    LoadSceneWithLoadingScreen(TownSceneName);
}

void SceneSwitcher::LoadTownMultiplayer() {
    if (!CampaignManager::Instance()->IsOnline()) {
        throw std::logic_error(
            "Set multiplayer manager campaign ID before loading a multiplayer campaign. Did you call LoadCampaign?");
    }
    EnterTown(GameType::OnlineCampaign);
    LoadSceneWithLoadingScreen(TownSceneName);
}

void SceneSwitcher::LoadCampaignEstate() {
    Reset({GameType::Campaign});
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadCampaignDeepMode() {
    Reset({.Type = GameType::Campaign, .DeepMode = true});
    LoadSceneWithLoadingScreen(LevelSceneName);
}

void SceneSwitcher::LoadCampaignEstateMultiplayer(const ServerLevel& land, int estateCost) {
    Client::HandOver level = MakeLevel({GameType::OnlineCampaign}, land);
    level.EstateCost = estateCost;
    Open(std::move(level));
}

void SceneSwitcher::ContinueCampaignMultiplayer() {
    Reset({GameType::OnlineCampaign});
    LoadSceneWithLoadingScreen(LevelSceneName);
}

}  // namespace Gushmere::Client
