#include "client/level/PlayedLevel.hpp"

#include <algorithm>
#include <utility>

#include "client/app/SceneSwitcher.hpp"
#include "client/app/WaitingResults.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/LandPicture.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/BinaryRecords.hpp"

namespace Gushmere::Client {

static CampaignManager& Campaigns() { return *CampaignManager::Instance(); }
static SavefileHelper& Saves() { return *SavefileHelper::Instance(); }

// Stores the statistics for the bank's report about the last year. Deep levels and the bonus island don't count as
// years.
static void StoreYearStats(const Level& level, int debt) {
    if (!level.Stats) return;
    CampaignSave& save = Campaigns().CampaignSave.value();
    save.LastLevelStats = *level.Stats;
    save.LastOccasionDebt = debt;
}

// Sends a result, which is already saved on this device. If the server can't be reached, the result is sent later.
static void SendResult(const WaitingResults::Game& game, const WaitingResults::Result& result) {
    WaitingResults::Instance()->Send(game, result).Catch(Engine::NoOwner, [](const std::exception&) {});
}

static int ProfitOf(const Level& level) {
    if (level.IsDeepMode()) return static_cast<int>(level.Data().Money.Double());
    return level.Stats ? level.Stats->CalcMoneyEarned() : 0;
}

PlayedLevel::PlayedLevel(const GameKind& kind)
    : IsInitialTutorial(kind.IsCampaign() && Campaigns().IsInitialTutorial()),
      kind(kind),
      isCampaignOpen(kind.IsCampaign() ? Campaigns().MakeOpenCheck() : nullptr),
      saveType(kind.GetSaveType()) {}

// ---- Progress

LevelProgressData PlayedLevel::MakeProgress(Level& level) const {
    level.StoreWagonAssignmentCommands();
    const LevelData& data = level.Data();
    LevelProgressData progress;
    progress.Commands = level.Replay->Commands;
    progress.LastTick = level.Replay->LastTick;
    progress.IsFinishedLevel = data.Done;
    // If the level was finished, repeats its last tick, so that the level's end is processed again.
    if (data.Done) progress.LastTick = std::min(progress.LastTick, data.CurrentTick - 1);
    if (data.Done) progress.Score = ProfitOf(level);
    if (data.Done && level.Stats) {
        progress.FoundDiamond = level.Stats->FoundDiamond;
        progress.FoundArtifact = level.Stats->FoundArtifact;
    }
    progress.ReplayVersion = level.ReplayVersion;
    progress.EstateCost = data.EstatePrice;
    progress.SingleGameLevelInput = data.SourceLevelGenInput;
    progress.IsDeepMode = level.IsDeepMode();
    progress.DeepModeLevelGenInput = data.SourceDeepModeLevelGenInput;
    progress.TenantLevelInput = data.TenantLevelInput.value_or(TenantLevelInput{});
    if (origin.empty()) origin = PackOrigin(*level.Replay);
    progress.Origin = origin;
    return progress;
}

bool PlayedLevel::SaveProgress(Level& level, bool saveToCloud) const {
    if (!level.ReplayRecordingEnabled) return true;
    LevelProgressData progress = MakeProgress(level);
    if (!isCampaignOpen) {
        // An untouched level isn't saved, unless it replaces an earlier attempt.
        const bool isUntouched = level.Data().CurrentTick == 0 && progress.Commands.empty();
        if (isUntouched && !Saves().SingleGameSaveExists(saveType, kind.Match.ID)) return true;
        return Saves().SaveSingleGameSave(
            {.Type = saveType, .LevelProgressData = std::move(progress), .ChallengeID = kind.ChallengeID},
            kind.Match.ID);
    }
    if (!isCampaignOpen()) return false;  // the player has opened another campaign
    const auto* data = Campaigns().CampaignData();
    progress.Occasion = data->Occasion;
    progress.IsBonusIsland = data->IsPlayingBonusIsland;
    if (progress.IsBonusIsland) progress.BonusIslandSeed = progress.SingleGameLevelInput->Seed;
    Campaigns().CampaignSave->LevelProgressData = std::move(progress);
    return saveToCloud ? Campaigns().SaveCurrentCampaign(true) : Campaigns().SaveDuringLevel();
}

void PlayedLevel::ArchiveProgress() const {
    if (!isCampaignOpen) return Saves().ArchiveSingleGameSave(saveType, kind.Match.ID);
    Campaigns().ArchiveLevelProgress();
}

void PlayedLevel::MakeRoom() const {
    if (!isCampaignOpen) Saves().MakeRoomForLevel(saveType, kind.Match.ID);
}

// ---- Results

void PlayedLevel::SaveResult(Level& level) const {
    switch (kind.Type) {
        case GameType::Campaign:
            return SaveCampaignResult(level);
        case GameType::OnlineCampaign:
            return SendCampaignLevel(level);
        case GameType::Challenge:
            return SaveChallengeResult(level);
        case GameType::Drillfest:
            return SaveDrillfestResult(level);
        case GameType::OnlineGame:
            return SendMatchLevel(level);
        case GameType::Plain:
        case GameType::SingleGame:
            return Saves().DeleteSingleGameSave(saveType);
    }
}

// Saves the result, the next year and the removal of the unfinished level in a single file, so that either all of them
// take effect or none.
void PlayedLevel::SaveCampaignResult(Level& level) const {
    auto& data = *Campaigns().CampaignData();
    const int occasion = data.Occasion, debt = data.GetTenantDebt(data.ActivePlayer());
    SceneSwitcher::Instance()->HandOver.Town.WasOnIsland = data.IsPlayingBonusIsland;
    Campaigns().CampaignSave->LevelProgressData.reset();
    AnalyticsFactory::Instance()->CustomEvent(
        "finish_campaign_level", {{"occasion", std::to_string(data.Occasion)}, {"campaign_name", data.Campaign->Name}});
    data.FinishLevel(level);
    // The bank collects the debt at the end of the year. A deep level or the bonus island doesn't end the year, because
    // they are additional levels within it.
    const bool isYearOver = data.Occasion != occasion;
    if (isYearOver) StoreYearStats(level, debt);
    Campaigns().CampaignSave->IsYearNew |= isYearOver;
    Campaigns().SaveCurrentCampaign(true);
}

void PlayedLevel::UpdateSavedStats(const LevelStats& stats) const {
    if (!isCampaignOpen || !isCampaignOpen() || SceneSwitcher::Instance()->HandOver.Town.WasOnIsland) return;
    Campaigns().CampaignSave->LastLevelStats = stats;
    KeepLandPicture(stats);
}

void PlayedLevel::SaveChallengeResult(Level& level) const {
    SaveProgress(level);
    const ChallengeSubmission submission{
        .ChallengeID = kind.ChallengeID,
        .Profit = ProfitOf(level),
        .Depth = level.IsDeepMode() ? static_cast<int>(GetDepthReached(level.Data())) : 0,
        .ReplayVersion = level.ReplayVersion,
        .ReplayCommands = level.Replay->Commands};
    if (Saves().SaveChallengeSubmission(submission)) Saves().DeleteSingleGameSave(saveType);
    SendResult({WaitingResults::Kind::Challenge, kind.ChallengeID}, submission);
}

void PlayedLevel::SaveDrillfestResult(Level& level) const {
    SaveProgress(level);
    if (const auto& input = level.Data().SourceLevelGenInput) {
        Saves().DrillfestScores().RecordSeedScore(input->Seed, ProfitOf(level));
        if (!Saves().SaveScores()) return;
    }
    Saves().DeleteSingleGameSave(saveType);
}

// ---- Online levels. A finished level is saved first and kept until its server has accepted it.

void PlayedLevel::SendMatchLevel(Level& level) const {
    SaveProgress(level);
    const auto isOpen = [match = kind.Match] {
        const GameKind& now = GameKind::Now();
        return now.IsMpSingleGame() && now.Match.ID == match.ID && now.Match.Server == match.Server;
    };
    const auto leave = [isOpen] {
        if (isOpen()) SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
    };
    WaitingResults::Instance()
        ->Send({WaitingResults::Kind::Match, kind.Match.ID, kind.Match.Server}, MakeProgress(level))
        .Then(Engine::NoOwner,
              [leave](bool isBooked) {
                  if (!isBooked) leave();
              })
        .Catch(Engine::NoOwner, [leave](const std::exception& error) {
            // Replaces the message about the lost connection. The new text says that the result is safe and will be
            // sent later.
            NoConnectionPopup::Display().SetBodyText(WaitingResults::DescribeDelay(error));
            leave();
        });
}

void PlayedLevel::SendCampaignLevel(Level& level) const {
    SaveProgress(level);
    const LevelProgressData result = Campaigns().CampaignSave.value().LevelProgressData.value();
    auto& data = *Campaigns().CampaignData();
    auto& player = data.ActivePlayer();
    const int debt = data.GetTenantDebt(player);
    StoreYearStats(level, debt);
    // Updates the money provisionally. The server computes the result itself and then sends the new state.
    player.AddMoney(int64_t{result.Score} - debt);
    ++data.Occasion;
    Campaigns().SaveCurrentCampaign(true);

    SendResult({WaitingResults::Kind::CampaignYear, Campaigns().MultiplayerGameID,
                MultiplayerCampaign::Instance()->CampaignServerUrl},
               result);
}

}  // namespace Gushmere::Client
