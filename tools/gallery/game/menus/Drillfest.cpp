#include "client/app/SceneSwitcher.hpp"
#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

void OpenFest(Gallery::Stage& stage) {
    if (auto* open = stage.App.FindScene(SceneNames::MenuSceneName)) open->Close();
    stage.Hand.Step();
    SceneSwitcher::Instance()->Reset();
    stage.App.OpenScene(SceneNames::MenuSceneName);
    stage.Hand.Wait(1.6f);
    stage.Hand.Click("drillfest");
    stage.Hand.Wait(0.6f);
}

void WinMedals() {
    DrillfestSaveData& scores = SavefileHelper::Instance()->DrillfestScores();
    const DrillfestChallenges& fest = DrillfestChallenges::Get();
    for (size_t i = 0; i < fest.levels.size(); ++i) {
        const auto& level = fest.levels[i];
        if (i < 5) scores.RecordSeedScore(level.GetSeed(), level.mapping[2 - i % 3].score + 417);
    }
    const auto& campaign = fest.campaigns[0];
    scores.RecordCampaignScore(campaign.campaignConfig, campaign.GetValues(), 52340);
}

// Adds an unfinished run of each kind of challenge.
void AddUnfinishedRuns() {
    const DrillfestChallenges& fest = DrillfestChallenges::Get();
    SingleGameSave left{.Type = SingleGameSaveType::DrillfestChallenge};
    left.LevelProgressData.emplace();
    left.LevelProgressData->ReplayVersion = Level::LATEST_REPLAY_VERSION;
    left.LevelProgressData->SingleGameLevelInput = fest.levels[1].GetInput();
    ReplayData played;
    played.Configuration = fest.levels[1].GetRules();
    played.GenConfig = LevelGenConfig::Classic();
    played.GenInput = fest.levels[1].GetInput();
    left.LevelProgressData->Origin = PackOrigin(played);
    SavefileHelper::Instance()->SaveSingleGameSave(left);
    const auto& campaign = fest.campaigns[2];
    const DrillfestCampaignValues values = campaign.GetValues();
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign(campaign.campaignConfig), 7, campaign.currentTenant, &values);
    SavefileHelper::Instance()->SaveCampaign(*campaigns.CampaignSave, SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE);
    campaigns.CampaignSave.reset();
}

}  // namespace

PICTURES(drillfest) {
    Gallery::FakeServer::Open(stage.App, {});
    SavefileHelper& saves = *SavefileHelper::Instance();
    saves.Progress() = {};
    saves.ResetDrillfest();
    OpenFest(stage);
    stage.Save("newcomer");
    GlobalProgress& progress = saves.Progress();
    progress.HighestGushmereArea = progress.HighestVantrelArea = progress.HighestUndergroundArea = 9;
    WinMedals();
    OpenFest(stage);
    stage.Save("medals");
    AddUnfinishedRuns();
    OpenFest(stage);
    stage.Save("unfinished");
    stage.Hand.Click("challenges/1/choose");
    stage.Hand.Wait(0.6f);
    stage.Save("begin_anew");
    stage.ClosePopups();
    stage.Hand.Click("drillfestMenu/reset");
    stage.Hand.Wait(0.6f);
    stage.Save("reset");
    stage.ClosePopups();
    saves.ResetDrillfest();
    saves.Progress() = {};
}

PICTURES(drillfest_played) {
    Gallery::FakeServer::Open(stage.App, {});
    SavefileHelper& saves = *SavefileHelper::Instance();
    saves.ResetDrillfest();
    WinMedals();
    const DrillfestSeedChallenge& level = DrillfestChallenges::Get().levels[5];
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    const auto look = [&](const char* name) {
        stage.Hand.Wait(3);
        stage.Hand.Click("inDrillfestIndicatorButton");
        stage.Hand.Wait(0.6f);
        stage.Save(name);
    };
    scenes.Reset({GameType::Drillfest});
    scenes.HandOver.LevelGenInput = level.GetInput();
    scenes.HandOver.LevelConfig = level.GetRules();
    scenes.LoadLevel();
    look("level");
    scenes.LevelStats.emplace().EarnedFromOilCompany = {Fix64(6520), Fix64(4100)};
    saves.DrillfestScores().RecordSeedScore(level.GetSeed(), 10620);
    scenes.LoadExcerpt(false);
    stage.Hand.Wait(1);
    stage.Save("report");
    const DrillfestCampaignChallenge& campaign = DrillfestChallenges::Get().campaigns[0];
    const DrillfestCampaignValues values = campaign.GetValues();
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign(campaign.campaignConfig), 7, campaign.currentTenant, &values);
    campaigns.CampaignData()->Occasion = 3;
    campaigns.CurrentSaveName = SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE;
    scenes.Reset({GameType::Campaign});
    scenes.HandOver.Town.IsSameVisit = true;  // otherwise, the people in town would start speaking
    scenes.LoadScene(SceneNames::TownSceneName);
    look("town");
    campaigns.CampaignSave.reset();
    scenes.Reset();
    saves.ResetDrillfest();
}
