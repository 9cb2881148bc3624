#include <algorithm>
#include <atomic>
#include <limits>
#include <numeric>

#include "core/campaign/ConfigEdits.hpp"
#include "core/campaign/EstateGenerator.hpp"
#include "core/level/ConfigModifiers.hpp"
#include "core/level/Level.hpp"
#include "tools/campaign-player/CampaignPlayer.hpp"
#include "tools/campaign-player/Workers.hpp"

namespace Gushmere::Campaign {
namespace {

constexpr int UsualLandPrice = 3000;

// The value of some upgrades in coins, estimated by hand because the scripted player can't use them well: it doesn't
// build rings of closed pipes, speculate with a super silo, sign contracts or aim scanners. It also buys too many wagon
// upgrades, a water drill is only useful in deep levels, and moles are mostly bought for what others teach them.
const Worth Skills{{"elbow_thermal", 1100},    {"supersilo", 800},        {"heat_growth_1", 1000},
                   {"heat_growth_2", 800},     {"heat_blanket", 500},     {"mole_lava", 500},
                   {"heat_conversion_1", 800}, {"elbow_right", 500},      {"scanner", 400},
                   {"water_drill_1", 600},     {"refinery_booster", 500}, {"deal_right", 600},
                   {"water_pressure", 150},    {"wagon_3", 400},          {"mole", 500}};

struct Candidate {
    std::string Name;
    int Occasion = 1;
    std::vector<SerializableModifier> Edits;
};

std::vector<Candidate> ListCandidates(const Campaign& campaign) {
    std::vector<Candidate> candidates;
    for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
        candidates.push_back({upgrade.Name, upgrade.Occasion, upgrade.LevelConfigModifiers});
    }
    for (const SaloonOfferDefinition& deal : campaign.SaloonOffers) {
        const std::vector<Fix32> middle(deal.LevelModifiers.size(), Fix32::Half());
        for (size_t group = 0; group < deal.MinPrices.size(); ++group) {
            candidates.push_back({deal.Name + "/" + std::to_string(group), static_cast<int>(deal.StartingOccasion) + 8,
                                  deal.GetModifiers(static_cast<int>(group), middle)});
        }
    }
    return candidates;
}

// Returns the possible ways to play a level. An experienced player chooses the one that suits the land, and skips what
// doesn't pay off.
std::vector<PlayStyle> Plans(const LevelConfig& rules, const LevelGenInput& land) {
    PlayStyle plain = ChooseStyle(rules, land);
    plain.BoostsPrices = plain.Refines = false;
    std::vector plans{plain};
    if (plain.Moles + plain.Scanners > 0) {
        plans.push_back(plain);
        plans.back().Moles = plans.back().Scanners = 0;
    }
    if (land.GasSupply > 0) {
        plans.push_back(plain);
        plans.back().BoostsPrices = true;
        plans.back().Moles = std::max(3, plain.Moles);
        if (rules.CompanyElbowAvailable.AtOrLast(1) > 0) {
            plans.push_back(plans.back());
            plans.back().GasLines = 1;
        }
    }
    if (land.WaterSupply > 0 && rules.RefineryPrice > 0) {
        plans.push_back(plain);
        plans.back().Refines = true;
        plans.back().Moles = std::max(2, plain.Moles);
    }
    plans.push_back(plain);
    plans.back().Silos = 3;
    return plans;
}

int PlayEstate(const Campaign& campaign, LevelConfig rules, const Estate& estate) {
    rules.LastMonth = Campaign::LEVEL_MONTHS_DEFAULT;
    if (campaign.CompanySwitchAvailableOccasion > 0) {
        for (int buyer : {0, 1}) ConfigTierSetter("CompanySwitchAvailable", Fix32(1), buyer).Apply(rules);
    }
    LevelGenInput land = estate.ToLevelGenInput(campaign);
    land.BonusOilWell = estate.AreaIndex == 0;
    if (!campaign.Artifacts.empty()) land.Artifact = campaign.Artifacts.front().Name;
    // The highest price that the town pays for a diamond. Traders pay as much for an artefact as for a diamond.
    const auto& dear = campaign.DiamondPricesMax;
    const int treasure =
        dear.empty() ? 0 : std::accumulate(dear.begin(), dear.end(), 0) / static_cast<int>(dear.size());
    int best = std::numeric_limits<int>::min();
    for (const PlayStyle& plan : Plans(rules, land)) {
        const auto level = Level::Create(rules, campaign.GenConfig, land, std::nullopt, false, true, false,
                                         Level::LATEST_REPLAY_VERSION);
        level->Data().EstatePrice = UsualLandPrice;
        const int earned = PlayLevel(*level, plan);
        best = std::max(best, earned + treasure * (level->Data().OwnedDiamonds + !level->Stats->FoundArtifact.empty()));
    }
    return best;
}

}  // namespace

Worth MeasureWorth(const Campaign& campaign, int levels, int threads) {
    const std::vector<Candidate> candidates = ListCandidates(campaign);
    std::vector<std::atomic<int64_t>> gains(candidates.size());
    const int lastOccasion = campaign.GetMaxOccasions();
    const size_t jobs = candidates.size() * static_cast<size_t>(levels);
    RunInParallel(jobs, static_cast<unsigned>(threads), [&](size_t job) {
        const size_t index = job % candidates.size();
        const size_t turn = job / candidates.size();
        const Candidate& candidate = candidates[index];
        if (Skills.contains(candidate.Name)) return;
        const auto estates = campaign.GetEstateGenerator()->GenerateEstates(turn * 7919 + 5);
        // Varies the year, so that the upgrade is tried in all provinces in which it is available.
        const int span = lastOccasion - std::min(candidate.Occasion, lastOccasion) + 1;
        const int occasion = candidate.Occasion + static_cast<int>(turn) % span;
        const Estate& estate = estates[static_cast<size_t>((std::min(occasion, lastOccasion) - 1) * 4) + turn % 4];
        LevelConfig rules = campaign.Config;
        // The player who tries the upgrade already owns all upgrades of earlier years.
        for (const CampaignUpgrade& upgrade : campaign.Upgrades) {
            if (upgrade.Occasion >= candidate.Occasion) break;
            ApplyEdits(rules, upgrade.LevelConfigModifiers);
        }
        const int without = PlayEstate(campaign, rules, estate);
        ApplyEdits(rules, candidate.Edits);
        gains[index] += PlayEstate(campaign, rules, estate) - without;
    });
    Worth worth;
    for (size_t i = 0; i < candidates.size(); ++i) {
        const auto known = Skills.find(candidates[i].Name);
        worth[candidates[i].Name] = known != Skills.end() ? known->second : static_cast<double>(gains[i]) / levels;
    }
    return worth;
}

}  // namespace Gushmere::Campaign
