/*
 * Sets up a new campaign from its definition and a seed, and lets the player pick a character. The
 * definition's tenants are thinned out to the number of players, then estates, stocks, money and
 * upgrade profiles are filled in from seeds derived from the given one.
 */
#include <algorithm>

#include "base/Chance.hpp"
#include "base/Log.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/EstateGenerator.hpp"
#include "core/campaign/StockGenerator.hpp"

namespace Gushmere::Campaign {
CampaignData CampaignData::GenerateCampaignData(CampaignPtr campaign, uint64_t seed, const PickSurplus& pick) {
    CampaignData data(std::move(campaign));
    // Goes through data because the campaign parameter has been moved from.
    const Gushmere::Campaign::Campaign& definition = *data.Campaign;
    for (const CampaignTenant& character : definition.PossibleTenants) data.Tenants.emplace_back(character.Name);
    while (static_cast<int>(data.Tenants.size()) > std::max(1, definition.NumPlayers)) {
        // Removes one of the surplus tenants, but never the last one in the list.
        const int candidates = static_cast<int>(data.Tenants.size()) - 1;
        const int surplus = pick ? pick(candidates) : Base::RandomBelow(candidates);
        // With five tenants left there are four candidates, so the index is limited to 0 to 3,
        // whatever pick returns.
        data.Tenants.erase(data.Tenants.begin() + std::clamp(surplus, 0, candidates - 1));
    }
    data.ID = definition.Name;
    data.Occasion = 1;
    // SeedFor mixes both values, so they must be set before its first use below.
    data.CurrentSeed = data.Seed = seed;
    data.DiceSeed = data.SeedFor(SeedPurpose::Dice);
    data.Estates = definition.GetEstateGenerator()->GenerateEstates(seed);
    const auto draw = [seed, which = uint64_t{0}]() mutable { return MixSeed(SeedPurpose::Land, seed, which++); };
    const std::vector<uint64_t> seeds = SpreadSeeds(data.Estates.size(), draw);
    for (size_t i = 0; i < seeds.size(); ++i) data.Estates[i].Seed = seeds[i];
    data.LevelStocks = definition.GetStockGenerator()->GenerateLevelStocks(data.SeedFor(SeedPurpose::Stocks));
    constexpr Base::Log log("CampaignData");
    log.Info("New campaign LevelStocks length: {}", data.LevelStocks.size());
    for (TenantData& tenant : data.Tenants) tenant.SetMoney(definition.TenantStartingMoney);
    // The check also keeps size() - 1 from wrapping around.
    if (!definition.AIUpgradeProfiles.empty()) {
        LCPrng random = LCPrng::GushmereClassic(data.SeedFor(SeedPurpose::Tastes));
        const auto last = static_cast<float>(definition.AIUpgradeProfiles.size() - 1);
        for (TenantData& tenant : data.Tenants) tenant.AIUpgradeProfileIndex = random.IntRange(0.0f, last);
    }
    return data;
}

void CampaignData::ChooseCharacter(const std::string& name) {
    const auto seat = std::ranges::find(Tenants, name, &TenantData::Name);
    if (seat == Tenants.end()) {
        ActivePlayer().Name = name;
    } else if (seat != Tenants.begin()) {
        // Swaps the whole records, so money, upgrades and estates change places along with the
        // names.
        std::swap(ActivePlayer(), *seat);
    }
}

}  // namespace Gushmere::Campaign
