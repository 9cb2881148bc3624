/*
 * Decides what rivals do without playing: the result of a level, the choice of land and upgrades,
 * and the offers for stocks. EstimateAIProfit applies a tenant's upgrades and deals to copies of
 * the configurations, then subtracts CalculateSpendings from CalculateEarnings. JudgeEstates rates
 * land for the auction, GetAIUpgradePreferences plans purchases that RivalAIBuyUpgrades carries
 * out, and CalculateRivalBids makes the offers. Chance comes from seeded generators, so the order
 * of the draws is part of the outcome.
 */
#include "core/campaign/RivalAI.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelQuestions.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::Campaign {
namespace {

// The Add fields can push a share below 0 or above 1. Without the limits, a rival could sell more
// than was found.
Fix64 Clamp01(Fix64 value) { return TMath::Clamp(value, Fix64::Zero(), Fix64::One()); }

}  // namespace

// ---- Costs of a level: a shopping list with random quantities. Only items that the rules offer consume random
// numbers.

int RivalAI::CalculateSpendings(const LevelAIConfig& config, const LevelConfig& level, uint64_t seed) {
    // All quantities come from this one sequence. Adding, removing or moving a draw changes the
    // later items for the same seed.
    LCPrng random = LCPrng::GushmereClassic(seed);
    const auto whole = [&random](Fix32 min, Fix32 max) { return Fix32::Round(random.Range(min, max)); };
    Fix64 total;

    if (level.DowserPrice > 0) total += whole(config.DowsersMin, config.DowsersMax) * level.DowserPrice;
    if (IsOffered(level, CommandIDs::BUYMOLE)) total += whole(config.MolesMin, config.MolesMax) * level.MolePrice;
    if (IsOffered(level, CommandIDs::BUYSCANNER))
        total += random.Range(config.ScannerSpendingsMin, config.ScannerSpendingsMax);

    if (level.RigPrice > 0) {
        total += whole(config.RigsMin, config.RigsMax) * level.RigPrice;
        // Each call consumes a number even if the upgrade isn't bought. The price is added once,
        // however many rigs there are, and the chances are independent, so the second speed
        // upgrade can be paid for without the first.
        const auto maybe = [&](Fix32 chance, Fix32 price) {
            if (random.Range(Fix64::Zero(), Fix64::One()) < chance) total += price;
        };
        if (level.RigDrillPrice > 0) maybe(config.RigDrillChance, level.RigDrillPrice);
        if (level.RigSpeedPrice.Count() >= 1) maybe(config.RigSpeed1Chance, level.RigSpeedPrice[0]);
        if (level.RigSpeedPrice.Count() >= 2) maybe(config.RigSpeed2Chance, level.RigSpeedPrice[1]);
    }

    if (!level.SiloPrice.Empty() && level.SiloPrice[0] > 0) {
        // Rivals intentionally don't pay for silos, only for converting and upgrading them.
        const Fix32 silos = whole(config.SilosMin, config.SilosMax);
        Fix32 refineries;
        if (level.RefineryPrice > 0) {
            // Refineries are converted silos, so there can't be more of them than silos: a draw of
            // 5 with 3 silos counts as 3.
            refineries = Fix32::Min(whole(config.RefineriesMin, config.RefineriesMax), silos);
            total += refineries * level.RefineryPrice;
        } else if (level.SuperSiloPrice > 0) {
            // The integer division pairs the silos before the price is applied: 5 silos pay for 2
            // super silos.
            total += static_cast<int>(silos) / 2 * level.SuperSiloPrice;
        }
        for (int tier = 1; tier < level.SiloPrice.Count(); ++tier) {
            // All silos pay for tier 1, but only those not converted to refineries pay for higher
            // tiers. With 5 silos and 2 refineries, tier 1 is charged 5 times and tier 2 is
            // charged 3 times.
            total += (tier == 1 ? silos : silos - refineries) * level.SiloPrice[tier];
        }
    }

    if (level.WagonPrice > 0) {
        // The number of wagons isn't rounded, so 2.5 wagons cost 2.5 times the price. Each upgrade
        // is charged once, whatever their number.
        total += random.Range(config.WagonsMin, config.WagonsMax) * level.WagonPrice;
        for (const Fix32 price : level.WagonUpgradePrice) total += price;
    }

    if (level.PipeUnitPrice.Count() >= 1) {
        const Fix32 length = random.Range(config.PipesMin, config.PipesMax) + config.PipesAdd;
        total += Fix64(config.PipesModifier) * Fix64(length) * Fix64(level.PipeUnitPrice[0]);
    }
    if (level.PipeUnitPrice.Count() >= 2) {
        const Fix32 length = random.Range(config.UpgradedPipesMin, config.UpgradedPipesMax) + config.UpgradedPipesAdd;
        // One length serves all higher tiers, and each is charged in full: a length of 100 with a
        // modifier of 0.5 and tier prices of 2 and 3 costs 50 * 2 + 50 * 3 = 250.
        const Fix64 upgraded = Fix32::Mul64(config.UpgradedPipesModifier, length);
        for (int tier = 1; tier < level.PipeUnitPrice.Count(); ++tier) {
            total += upgraded * Fix64(level.PipeUnitPrice[tier]);
        }
    }
    if (level.ElbowWrapPrice > 0) total += config.ElbowWrapTimes * level.ElbowWrapPrice;
    return static_cast<int>(total);
}

// ---- Earnings of a level: the shares of its resources that are found, extracted, refined and sold

int RivalAI::CalculateEarnings(const LevelAIConfig& config, const LevelConfig& level, int oil, int gas, int water,
                               uint64_t seed, Fix64 oilFraction) {
    LCPrng random = LCPrng::GushmereClassic(seed);
    const auto draw = [&random](Fix32 min, Fix32 max) { return Fix64(random.Range(min, max)); };
    Fix64 oilSupply(oil);
    Fix64 gasSupply(gas);

    // Taken from the supply before the conversion below, so gas made from oil doesn't count as
    // found. The amount found matters only for the growth in totalGas.
    const Fix64 gasFound =
        Clamp01(draw(config.GasFoundFactorMin, config.GasFoundFactorMax) + config.GasFoundFactorAdd) * gasSupply;
    if (config.OilConversion > 0) {
        // With 1000 oil and a conversion of 0.1, 100 oil is removed. A WellOilFactor of 2, a
        // WellGasFactor of 4 and an efficiency of 0.5 turn it into 100 / 2 * 4 * 0.5 = 100 gas.
        const Fix64 converted = oilSupply * Fix64(config.OilConversion);
        oilSupply -= converted;
        gasSupply +=
            converted / Fix64(level.WellOilFactor) * Fix64(level.WellGasFactor) * Fix64(level.HeatConversionEfficiency);
    }
    const Fix64 totalGas = gasSupply + (Fix64(config.GasGrowthFactor) * gasFound + config.GasGrowthBase);
    const Fix64 waterFound =
        Clamp01(draw(config.WaterFoundFactorMin, config.WaterFoundFactorMax) + config.WaterFoundFactorAdd) *
        Fix64(water);
    // oilFraction scales only the drawn share, not the addition. A draw of 0.8 with a fraction of
    // 0.5 and an addition of 0.1 finds half of the oil, and the mined share below is taken from
    // that half.
    const Fix64 oilFound =
        Clamp01(draw(config.OilFoundFactorMin, config.OilFoundFactorMax) * oilFraction + config.OilFoundFactorAdd) *
        oilSupply;
    Fix64 oilMined =
        Clamp01(draw(config.OilMinedFactorMin, config.OilMinedFactorMax) * oilFraction + config.OilMinedFactorAdd) *
        oilFound;

    Fix64 petrol;
    if (level.CompanySwitchAvailable.Count() > 1 && level.CompanySwitchAvailable[1] > 0 &&
        IsOffered(level, CommandIDs::SILOTOREFINERY)) {
        const Fix64 production(level.RefineryPetrolProduction);
        const Fix64 petrolPerOil = production / Fix64(level.RefineryOilConsumption);
        const Fix64 refined =
            Clamp01(draw(config.OilRefinedFactorMin, config.OilRefinedFactorMax) + config.OilRefinedFactorAdd) *
            oilMined * petrolPerOil;
        // Water can limit the petrol. Suppose 1000 oil is mined, 2 petrol needs 4 oil and 1 water,
        // and a share of 0.6 is refined: this gives 300 petrol, but 100 water only allows 200.
        petrol = Fix64::Min(refined, production / Fix64(level.RefineryWaterConsumption) * waterFound);
        // Removes the oil that went into the petrol, which is no longer for sale. In the example,
        // 200 of 500 possible petrol was made, so 1000 * (1 - 0.4) = 600 oil remains.
        oilMined = oilMined * (Fix64::One() - petrol / (oilMined * petrolPerOil));
    }

    const Fix64 oilSold =
        Clamp01(draw(config.OilSoldFactorMin, config.OilSoldFactorMax) + config.OilSoldFactorAdd) * oilMined;
    // Gas isn't sold itself. It enters the price of oil instead, before the modifier is applied.
    const Fix64 oilPrice = (draw(config.OilSalePriceMin, config.OilSalePriceMax) * oilFraction +
                            config.OilSalePriceAdd + totalGas * Fix64(config.GasSupplyPriceFactor)) *
                           Fix64(config.OilSalePriceModifier);
    const Fix64 petrolSold =
        Clamp01(draw(config.PetrolSoldFactorMin, config.PetrolSoldFactorMax) + config.PetrolSoldFactorAdd) * petrol;
    const Fix64 petrolPrice =
        (draw(config.PetrolSalePriceMin, config.PetrolSalePriceMax) * oilFraction + config.PetrolSalePriceAdd) *
        Fix64(config.PetrolSalePriceModifier);
    return static_cast<int>(oilPrice * oilSold + petrolPrice * petrolSold + config.BonusMoney);
}

Fix64 RivalAI::GetProfitFactor(const LevelAIConfig& config, int occasion, int lastOccasion) {
    const auto index = static_cast<size_t>(occasion) - 1;
    if (index >= config.ProfitModifiers.size()) return Fix64::One();
    const std::vector<Fix64> factors = config.GetOccasionProfitModifiers(lastOccasion);
    const Fix64 factor = index < factors.size() ? factors[index] : Fix64::One();
    if (factor != Fix64::One()) Base::Log("RivalAI").Trace("Applying AI profit multiplier: x{}", factor.Double());
    return factor;
}

int CampaignData::EstimateAIProfit(TenantData& tenant, bool isDeepMode, std::optional<Fix32>& reachedDepth,
                                   const DeepModeTarget* deepModeTarget, int tenantIndex,
                                   const LevelConfig* levelConfigOverride) {
    reachedDepth.reset();
    if (isDeepMode) {
        if (!deepModeTarget) throw std::invalid_argument("A deep level needs a target.");
        const LevelConfig& config = levelConfigOverride ? *levelConfigOverride : Campaign->DeepModeConfig;
        const Estate* lastEstate = tenant.GetLastEstate(*this);
        LCPrng random = LCPrng::GushmereClassic(lastEstate ? lastEstate->Seed : 69);
        const DeepModeTarget::AIDepthRange& range = deepModeTarget->AIDepthRanges.at(static_cast<size_t>(tenantIndex));
        const Fix32 depth(random.Range(range.minDepth, range.maxDepth));
        reachedDepth = depth;
        // The old record must be saved before the next line can raise it. The reward below depends
        // on the depth of this attempt, not on the record.
        tenant.LastMaxDepthReached = tenant.MaxDepthReached;
        tenant.MaxDepthReached = Fix32::Max(tenant.MaxDepthReached, depth);
        return depth >= Fix32(config.DepthTarget) ? static_cast<int>(config.DepthTargetMoneyReward) : 0;
    }

    const Estate* estate = tenant.GetCurrentEstate(*this);
    if (!estate) throw std::invalid_argument("tenant.CurrentEstateID has to be set.");
    // Both configurations are copied, because the edits for one tenant would otherwise change the
    // campaign's rules for the others.
    LevelConfig config = levelConfigOverride ? *levelConfigOverride : Campaign->Config;
    LevelAIConfig aiConfig = Campaign->AIConfig;
    for (const CampaignUpgrade* upgrade : GetOwnedUpgrades(tenant)) {
        ApplyEdits(config, upgrade->LevelConfigModifiers);
        ApplyEdits(aiConfig, upgrade->AIConfigModifiers);
    }
    // Deals come after the upgrades and so work on values that these have already changed. The
    // purchased offers are cleared afterwards and don't carry over to the tenant's next level.
    ApplyDeals(config, GetActiveSaloonConfigModifiers(tenant));
    tenant.PurchasedSaloonOfferIDs.clear();

    const auto index = static_cast<size_t>(Occasion) - 1;
    Fix64 levelFraction = Fix64::One();
    Fix64 oilFraction = Fix64::One();
    if (index < Campaign->LevelLengths.size()) {
        // Spendings follow the length in proportion, while the earnings use oilFraction. If
        // LEVEL_MONTHS_DEFAULT is 12, a level of 6 months halves the spendings but keeps three
        // quarters of the drawn oil values.
        const int months = Campaign->LevelLengths[index];
        levelFraction = Fix64(months) / Campaign::Campaign::LEVEL_MONTHS_DEFAULT;
        // A short lease earns more than its proportional share of a year, because the first months are the most
        // profitable.
        oilFraction = months == 6 ? Fix64::Ratio(3, 4) : months == 3 ? Fix64::Half() : Fix64::One();
    }
    const Fix64 factor = RivalAI::GetProfitFactor(aiConfig, Occasion, Campaign->GetMaxOccasions());
    const int spendings =
        static_cast<int>(RivalAI::CalculateSpendings(aiConfig, config, estate->Seed) * levelFraction * factor);
    const int earnings =
        static_cast<int>(RivalAI::CalculateEarnings(aiConfig, config, estate->OilSupply, estate->GasSupply,
                                                    estate->WaterSupply, estate->Seed, oilFraction) *
                         factor);
    Base::Log("RivalAI").Trace("AI income level fraction {}; earnings {}; spendings {}", levelFraction.Double(),
                               earnings, spendings);
    return Raw::Sub(earnings, spendings);
}

// ---- Land

std::vector<float> RivalAI::JudgeEstates(const LandAuctionAIConfig& aiConfig, const Campaign& campaign,
                                         const CampaignArea& area, int occasion, std::span<const Estate* const> played,
                                         std::span<const Estate* const> available) {
    // Keeps the order of available, which the caller relies on to match ratings with estates. An
    // estate without a played neighbour in range stays at 0.
    std::vector<float> worth(available.size());
    const float risk = TMath::Clamp(
        aiConfig.RivalRiskFactorBase + aiConfig.RivalRiskFactorOccasionMultiplier * static_cast<float>(occasion),
        aiConfig.RivalRiskFactorMin, aiConfig.RivalRiskFactorMax);
    const Fix32 size[] = {campaign.MapWidth(), campaign.MapHeight()};
    const float radius = TMath::Mean(size).Float() * aiConfig.RivalEstateInfluenceRadiusFactor;
    for (const Estate* neighbour : played) {
        const float surplus = (Fix64(neighbour->OilSupply) - area.AvgOilSupply).Float();
        for (size_t i = 0; i < available.size(); ++i) {
            const float distance = available[i]->Position.DistanceTo(neighbour->Position).Float();
            // The influence falls in a straight line to 0 at the radius. With a radius of 100, a
            // distance of 25, a risk of 0.5 and a surplus of 2000, an estate gains 2000 * 0.5 *
            // 0.75 = 750. A neighbour with less oil than average has a negative surplus.
            if (distance < radius) worth[i] += surplus * (risk * ((radius - distance) / radius));
        }
    }
    return worth;
}

// ---- Upgrades

std::vector<const CampaignUpgrade*> RivalAI::GetAIUpgradePreferences(const Campaign& campaign,
                                                                     std::vector<std::string> ownedUpgrades,
                                                                     float aiMoney, int playerOrder, int occasion,
                                                                     int aiProfileIndex) {
    constexpr int LeastPriority = -98;  // upgrades below this priority are never bought
    constexpr int Reserve = 3000;       // money that rivals keep for land
    const AIUpgradeProfile* profile =
        aiProfileIndex >= 0 ? &campaign.AIUpgradeProfiles.at(static_cast<size_t>(aiProfileIndex)) : nullptr;
    const auto order = static_cast<size_t>(playerOrder);
    const std::string preference =
        order < campaign.AIUpgradePreferences.size() ? campaign.AIUpgradePreferences[order] : std::string();

    std::vector<const CampaignUpgrade*> result;
    // Plans one purchase per round and then starts over, because an owned upgrade can change which
    // others are available. The money and the list of owned upgrades are copies, so the tenant
    // isn't changed here.
    while (true) {
        const CampaignUpgrade* best = nullptr;
        int bestPriority = 0;
        for (const CampaignUpgrade& candidate : campaign.Upgrades) {
            if (!candidate.IsAvailable(ownedUpgrades, occasion)) continue;
            int priority = candidate.AIPriority;
            int remembered = priority;
            if (profile) {
                const auto entry =
                    std::ranges::find(profile->Upgrades, candidate.Name, &AIUpgradeProfile::UpgradePriority::Name);
                // A rival with a profile ignores every upgrade that the profile doesn't list.
                if (entry == profile->Upgrades.end()) continue;
                priority = remembered = entry->Priority;
            } else if (!preference.empty() && candidate.Name.find(preference) != std::string::npos) {
                // By mistake, the bonus only counts when this upgrade is compared with earlier ones in the list.
                // Correcting this would change the rivals' results.
                priority += campaign.AIUpgradePreferenceAdd;
            }
            if (priority < LeastPriority || (best && bestPriority >= priority)) continue;
            best = &candidate;
            bestPriority = remembered;
        }
        // The price plus the reserve has to be exceeded: 10000 isn't enough for an upgrade of
        // 7000, but 10001 is. If the best upgrade is too expensive, planning ends and cheaper ones
        // aren't considered.
        if (!best || !(aiMoney > static_cast<float>(best->Price + Reserve))) return result;
        result.push_back(best);
        ownedUpgrades.push_back(best->Name);
        aiMoney -= static_cast<float>(best->Price);
    }
}

void CampaignData::RivalAIBuyUpgrades() {
    for (size_t i = 1; i < Tenants.size(); ++i) {
        TenantData& tenant = Tenants[i];
        const auto preferences =
            RivalAI::GetAIUpgradePreferences(*Campaign, tenant.OwnedUpgrades, static_cast<float>(tenant.Money()),
                                             static_cast<int>(i) - 1, Occasion, tenant.AIUpgradeProfileIndex);
        std::vector<const CampaignUpgrade*> bought;
        // Buys in the order of the campaign's list, not of the plan. TenantBuyUpgrade can still
        // refuse, and only successful purchases are reported.
        for (const CampaignUpgrade& upgrade : Campaign->Upgrades) {
            const auto sameName = [&](const CampaignUpgrade* wanted) { return wanted->Name == upgrade.Name; };
            if (std::ranges::none_of(preferences, sameName)) continue;
            if (TenantBuyUpgrade(tenant, upgrade)) bought.push_back(&upgrade);
        }
        if (!bought.empty() && RivalBoughtUpgrades) RivalBoughtUpgrades.Raise(*this, {tenant, bought, Occasion});
    }
}

// ---- Bids on stocks

float RivalAI::GetShareOffered(const StockAuctionAIConfig& aiConfig, std::span<const int32_t> levelStocks,
                               int occasion) {
    // Finds the index of the first year with stocks: amounts of 0, 0, 5, 5 give 2. If no year has
    // any, first becomes -1.
    const auto firstStocks = std::ranges::find_if(levelStocks, [](int amount) { return amount > 0; });
    const float first =
        firstStocks == levelStocks.end() ? -1.0f : static_cast<float>(firstStocks - levelStocks.begin());
    return TMath::Lerp(aiConfig.AIBalanceFactorStart, aiConfig.AIBalanceFactorEnd,
                       TMath::Fraction(static_cast<float>(occasion), first, static_cast<float>(levelStocks.size())));
}

RivalAI::RivalBids RivalAI::CalculateRivalBids(const StockAuctionAIConfig& aiConfig, float stocks, CampaignData& data,
                                               uint64_t seed) {
    std::vector<TenantData*> active;
    for (TenantData& tenant : data.Tenants) {
        if (!tenant.Away) active.push_back(&tenant);
    }
    LCPrng random = LCPrng::GushmereClassic(seed);
    const float balance = GetShareOffered(aiConfig, data.LevelStocks, data.Occasion);

    std::vector<std::pair<TenantData*, float>> bids;
    for (TenantData* rival : active) {
        if (rival == &data.ActivePlayer()) continue;
        const float share = TMath::Clamp(balance + random.Range(aiConfig.AIBalanceFactorVariation), 0.0f, 1.0f);
        bids.emplace_back(rival, share * static_cast<float>(rival->Money()));
    }
    RivalBids result;
    // A separate loop, because all shares are drawn before the first overbid factor. Merging the
    // loops would change the order of the draws and so the bids.
    for (auto& [rival, bid] : bids) {
        if (active.size() > 1) {
            int richest = INT32_MIN;
            for (const TenantData* other : active) {
                if (other != rival) richest = std::max(richest, other->Money());
            }
            const float overbid = aiConfig.AIMaxOverbidFactor + random.Range(aiConfig.AIMaxOverbidFactorVariation);
            const float cap = std::max(overbid * static_cast<float>(richest), 1.0f);
            // Limits the bid by what the richest competitor owns. With 4000 there and a factor of
            // 1.5, the cap is 6000, so a rival with 10000 who wants to bid 9000 offers 6000. With
            // 8000, the cap of 12000 exceeds the rival's own money and the bid stays.
            if (!(cap > static_cast<float>(rival->Money()))) bid = std::min(cap, bid);
        }
        // Rivals never bid for a majority before the end game.
        if (!data.IsEndGame() && HasMajority(rival->Stocks + static_cast<int>(stocks))) bid = 0;
        Base::Log("RivalAI").Info("Rival {} offers ${} on stocks.", rival->Name, bid);
        result.emplace_back(rival, TMath::FloorInt(bid));
    }
    return result;
}

}  // namespace Gushmere::Campaign
