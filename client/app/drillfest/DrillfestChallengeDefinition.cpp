#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "base/ParseNumber.hpp"
#include "client/app/LoadingScreenManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TownState.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

constexpr const char* RunSave = SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE;

static std::optional<int> ToScore(const int32_t* found) { return found ? std::optional<int>(*found) : std::nullopt; }

std::vector<const DrillfestChallengeDefinition*> DrillfestChallenges::GetAll() const {
    std::vector<const DrillfestChallengeDefinition*> all;
    for (const auto& one : levels) all.push_back(&one);
    for (const auto& one : campaigns) all.push_back(&one);
    return all;
}

const DrillfestChallengeDefinition* DrillfestChallengeDefinition::GetCurrentChallenge() {
    const auto all = DrillfestChallenges::Get().GetAll();
    const auto played = std::ranges::find_if(all, &DrillfestChallengeDefinition::IsPlayed);
    return played == all.end() ? nullptr : *played;
}

// ---- Medals

const MedalStep* DrillfestChallengeDefinition::FindStep(std::optional<int> score) const {
    // Counts negative scores as 0 in campaigns, so that a player who wins with debts still gets a medal.
    if (score && IsCampaign()) score = std::max(0, *score);
    const MedalStep* best = nullptr;
    for (const MedalStep& step : mapping) {
        if (score && step.score < *score && step.score >= (best ? best->score : -1)) best = &step;
    }
    return best;
}

const Engine::Sprite* DrillfestChallengeDefinition::GetMedalFor(std::optional<int> score) const {
    const MedalStep* won = FindStep(score);
    return won ? won->medal : nullptr;
}

const MedalStep* DrillfestChallengeDefinition::GetNextStep() const {
    const MedalStep* won = FindStep(GetScore());
    const MedalStep* next = nullptr;
    for (const MedalStep& step : mapping) {
        if ((!won || step.score > won->score) && (!next || step.score < next->score)) next = &step;
    }
    return next;
}

// ---- Campaigns

bool DrillfestCampaignChallenge::IsCurrentChallengeSave() const {
    const auto save = SavefileHelper::Instance()->PeekCampaign(RunSave);
    return save && save->CampaignData && save->CampaignData->ID == campaignConfig &&
           save->DrillfestChallenge == GetValues();
}

// Returns whether the saved campaign can be continued. After its end has been reported, only the bonus island remains,
// for players who have earned it.
bool DrillfestCampaignChallenge::CanContinue() const {
    if (!IsCurrentChallengeSave()) return false;
    auto save = CampaignManager::Instance()->PeekCampaign(RunSave);
    if (!save || save->IsYearNew || !save->CampaignData->Campaign) return save.has_value();
    const OwnTown town(*save->CampaignData, *save);
    return town.HasWon() ? town.HasLandAhead() : !town.HasLost();
}

bool DrillfestCampaignChallenge::IsPlayed() const {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    const DrillfestCampaignValues* limits = campaigns.DrillfestChallenge();
    return GameKind::Now().Type == GameType::Campaign && limits && *limits == GetValues() && campaigns.Campaign() &&
           campaigns.Campaign()->Name == campaignConfig;
}

void DrillfestCampaignChallenge::StartDrillfest() const {
    const auto campaign = CampaignManager::Instance()->FindCampaign(campaignConfig);
    if (!campaign) throw std::runtime_error("There is no campaign " + campaignConfig);
    const DrillfestCampaignValues values = GetValues();
    SceneSwitcher::Instance()->BeginCampaign(campaign, currentTenant, RunSave, &values);
}

void DrillfestCampaignChallenge::ContinueDrillfest() const { SceneSwitcher::Instance()->ContinueCampaign(RunSave); }

std::optional<int> DrillfestCampaignChallenge::GetScore() const {
    return ToScore(SavefileHelper::Instance()->DrillfestScores().FindCampaignScore(campaignConfig, GetValues()));
}

// ---- Levels

uint64_t DrillfestSeedChallenge::GetSeed() const {
    if (const auto seed = Base::ParseNumber<uint64_t>(seedString)) return *seed;
    throw std::runtime_error("\"" + seedString + "\" isn't a valid seed");
}

LevelGenInput DrillfestSeedChallenge::GetInput() const {
    LevelGenInput input;
    input.Seed = GetSeed();
    input.StartingMoney = areaData.startingMoney;
    input.OilSupply = areaData.oilSupplyValue.minValue;
    input.GasSupply = areaData.gasSupplyValue.minValue;
    input.WaterSupply = areaData.waterSupplyValue.minValue;
    input.RockAmount = areaData.rockSupplyValue.minValue;
    input.HardRockAmount = areaData.hardRockSupplyValue.minValue;
    input.LavaAmount = areaData.magmaSupplyValue.minValue;
    input.HasDiamond = areaData.hasDiamond;
    input.Province = areaData.provinceName;
    return input;
}

LevelConfig DrillfestSeedChallenge::GetRules() const {
    const auto campaign = areaData.GetCampaign();
    LevelConfig rules = areaData.GetLevelConfig(campaign, false);
    SceneSwitcher::ApplyUpgrades(rules, areaData.GetStartingUpgrades(campaign));
    return rules;
}

bool DrillfestSeedChallenge::IsAvailable() const {
    return isAlwaysAvailable || areaData.IsAvailable(SavefileHelper::Instance()->Progress());
}

bool DrillfestSeedChallenge::IsCurrentChallengeSave() const {
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (!saves.SingleGameSaveExists(SingleGameSaveType::DrillfestChallenge)) return false;
    const auto save = saves.LoadSingleGameSave(SingleGameSaveType::DrillfestChallenge);
    if (!save || !save->LevelProgressData) return false;
    const auto& input = save->LevelProgressData->SingleGameLevelInput;
    return input && input->Seed == GetSeed();
}

std::optional<int> DrillfestSeedChallenge::GetScore() const {
    return ToScore(SavefileHelper::Instance()->DrillfestScores().FindSeedScore(GetSeed()));
}

bool DrillfestSeedChallenge::IsPlayed() const {
    const HandOver& open = SceneSwitcher::Instance()->HandOver;
    return open.Kind.Type == GameType::Drillfest && open.LevelGenInput && open.LevelGenInput->Seed == GetSeed();
}

void DrillfestSeedChallenge::StartDrillfest() const {
    SceneSwitcher::Instance()->LoadDrillfestLevel(GetInput(), GetRules(), {});
}

void DrillfestSeedChallenge::ContinueDrillfest() const {
    LoadingScreenManager::Instance().AddLoadingPromise([this] {
        LoadDrillfestChallengeProgress();
        return Engine::Promise<>::Resolved();
    });
    SceneSwitcher::Instance()->LoadDrillfestLevel();
}

void DrillfestSeedChallenge::LoadDrillfestChallengeProgress() const {
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::DrillfestChallenge);
    if (!save || !save->LevelProgressData) {
        Base::Log("DrillfestSeedChallenge")
            .Error("[DrillfestSeedChallenge]levelProgressData is null, Default value will be assigned!");
        throw std::invalid_argument("there is no saved Drillfest level");
    }
    const LevelProgressData& progress = *save->LevelProgressData;
    HandOver& level = SceneSwitcher::Instance()->HandOver;
    level.LevelGenInput = progress.SingleGameLevelInput;
    level.ContinueLevel(progress.ToRecording(), progress.EstateCost);
}

}  // namespace Gushmere::Client
