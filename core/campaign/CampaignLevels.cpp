#include <algorithm>
#include <stdexcept>
#include <utility>

#include "base/Log.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/level/Level.hpp"
#include "core/level/LevelGen.hpp"

namespace Gushmere::Campaign {
namespace {

void SetLength(LevelConfig& config, const Campaign& campaign, int occasion) {
    const auto index = static_cast<size_t>(occasion) - 1;
    if (index < campaign.LevelLengths.size()) config.LastMonth = campaign.LevelLengths[index];
}

}  // namespace

// ---- Rules

// Applies the tenant's upgrades and saloon deals, and the abilities of their character.
void CampaignData::ApplyTenantEdits(LevelConfig& config, const TenantData& tenant) const {
    // Upgrades are applied in the definition's order, as in online levels, and not in the order of purchase. If two of
    // them change the same rule, the better one wins.
    for (const CampaignUpgrade& upgrade : Campaign->Upgrades) {
        if (tenant.OwnsUpgrade(upgrade.Name)) ApplyEdits(config, upgrade.LevelConfigModifiers);
    }
    ApplyDeals(config, GetActiveSaloonConfigModifiers(tenant));
    if (const CampaignTenant* character = GetActiveCampaignTenant()) {
        ApplyEdits(config, character->LevelConfigModifiers);
    }
}

LevelConfig CampaignData::CreateLevelConfig(const TenantData& tenant) const {
    LevelConfig config = Campaign->Config;
    config.StartingDiamonds = tenant.Diamonds;
    SetLength(config, *Campaign, Occasion);
    ApplyTenantEdits(config, tenant);
    if (!HasLoans()) config.LoanUnitAmount = Fix32::Zero();
    const int switchOccasion = Campaign->CompanySwitchAvailableOccasion;
    if (switchOccasion != 0 && Occasion >= switchOccasion) {
        for (const int company : {0, 1})
            ConfigTierSetter("CompanySwitchAvailable", Fix32::One(), company).Apply(config);
    }
    return config;
}

bool CampaignData::IsUseful(const SaloonOffer& offer, const TenantData& tenant) const {
    const SaloonOfferDefinition* definition = FindSaloonOfferDefinition(Campaign->SaloonOffers, offer.DefinitionName);
    if (!definition) return false;
    TenantData player = tenant;
    player.PurchasedSaloonOfferIDs.clear();
    LevelConfig usual = CreateLevelConfig(player), changed = usual;
    const std::vector<SerializableModifier> edits = offer.GetModifiers(*definition);
    ApplyDeals(changed, edits);
    const auto valueOf = [](LevelConfig& rules, const SerializableModifier& edit) {
        const Fix32* value = FindValue(rules, edit);
        return value ? *value : Fix32::Zero();
    };
    return std::ranges::any_of(edits, [&](const SerializableModifier& edit) {
        const Fix32 before = valueOf(usual, edit), after = valueOf(changed, edit);
        if (edit.Name == "LoanMonthlyInterest") return HasLoans();
        // A discount is useless if the item isn't for sale (price 0).
        const int better = GetBetterDirection(edit);
        return better == 0 || (after - before) * better > 0;
    });
}

LevelConfig CampaignData::CreateDeepModeLevelConfig(const TenantData& tenant) const {
    LevelConfig config = Campaign->DeepModeConfig;
    config.StartingDiamonds = tenant.Diamonds;
    const DeepModeTarget& target = GetCurrentDeepModeTarget(Occasion);
    const bool reached = HasPrimaryDeepModeTargetBeenReached(Occasion);
    config.DepthTarget = reached ? target.SecondaryDepthTarget : target.PrimaryDepthTarget;
    config.DepthTargetMoneyReward = reached ? target.SecondaryMoneyReward : target.PrimaryMoneyReward;
    config.DepthTargetStockReward = reached ? target.SecondaryStockReward : target.PrimaryStockReward;
    SetLength(config, *Campaign, Occasion);
    ApplyTenantEdits(config, tenant);
    return config;
}

LevelConfig Campaign::CreateMultiplayerLevelConfig(std::span<const std::string> ownedUpgrades,
                                                   std::span<const SaloonOffer> takenOffers) const {
    LevelConfig config = Config;
    for (const CampaignUpgrade& upgrade : Upgrades) {
        if (std::ranges::find(ownedUpgrades, upgrade.Name) != ownedUpgrades.end()) {
            ApplyEdits(config, upgrade.LevelConfigModifiers);
        }
    }
    ApplyDeals(config, SaloonOffer::GetModifiers(takenOffers, SaloonOffers));
    return config;
}

// ---- Inputs

LevelGenInput CampaignData::CreateLevelGenInput(const TenantData& tenant) {
    const Estate* estate = tenant.GetCurrentEstate(*this);
    if (!estate) throw std::invalid_argument("tenant.CurrentEstate should be set before creating a campaign level.");
    LevelGenInput input = estate->ToLevelGenInput(*Campaign);
    input.StartingMoney = ActivePlayerLevelStartingMoney();
    if (GetCurrentAreaIndex() == 0) {
        Base::Log("CampaignData").Info("Adding bonus well to the campaign level.");
        input.BonusOilWell = true;
    }
    // Chooses the level's artefact. Artefacts that the tenant doesn't have yet are three times as likely.
    const int province = Campaign->ProvinceOrder(CurrentProvince());
    std::vector<std::string> candidates;
    for (const Artifact& artifact : Campaign->Artifacts) {
        if (Campaign->ProvinceOrder(artifact.Province) > province) continue;
        const auto owned = tenant.Artifacts.find(artifact.Name);
        const bool isMissing = owned == tenant.Artifacts.end() || owned->second == 0;
        candidates.insert(candidates.end(), isMissing ? 3 : 1, artifact.Name);
    }
    const uint64_t seed = MixSeed(SeedPurpose::Artifact, estate->Seed);
    if (!candidates.empty()) input.Artifact = LCPrng::GushmereClassic(seed).ChooseFromList(candidates);
    return input;
}

DeepModeLevelGenInput CampaignData::CreateDeepModeLevelGenInput() {
    const auto& occasions = Campaign->DeepmodeOccassions;
    const auto today = std::ranges::find(occasions, Occasion);
    if (today == occasions.end() || LastDeepModeOccasion >= Occasion) {
        throw std::logic_error(  // the misspelling is required
            "Not alled to play deep mode level, either already played or there is no deep mode for this occasion");
    }
    const CampaignArea& area = Campaign->Areas.at(static_cast<size_t>(GetCurrentAreaIndex()));
    const auto draw = [this, where = MixSeed(SeedPurpose::DeepLevel, Seed)]() mutable {
        return std::exchange(where, SeedFor(SeedPurpose::DeepLevel));
    };
    const uint64_t seed = SpreadSeeds(occasions.size(), draw)[static_cast<size_t>(today - occasions.begin())];
    LCPrng random = LCPrng::GushmereClassic(seed);
    DeepModeLevelGenInput input;
    input.RockSupplyPerCheckpoint =
        static_cast<int>(random.Range(area.MinRockSupplyPerCheckpoint, area.MaxRockSupplyPerCheckpoint));
    input.WaterSupplyPerCheckpoint =
        static_cast<int>(random.Range(area.MinWaterSupplyPerCheckpoint, area.MaxWaterSupplyPerCheckpoint));
    input.Seed = random.NextULong();
    input.StartingMoney = Campaign->DeepModeStartingMoney;
    input.Province = area.DeepModeProvince;
    CurrentSeed = random.Seed;
    return input;
}

// ---- Levels

std::unique_ptr<Level> CampaignData::CreateCampaignLevel(const TenantData& tenant, bool recordReplay,
                                                         bool recordStats) {
    const LevelGenInput input = CreateLevelGenInput(tenant);
    auto level = Level::Create(CreateLevelConfig(tenant), Campaign->GenConfig, input, tenant.GetLevelInput(),
                               recordReplay, recordStats, false, Level::LATEST_REPLAY_VERSION);
    level->Data().EstatePrice = tenant.GetCurrentEstate(*this)->Price;
    return level;
}

std::unique_ptr<Level> CampaignData::CreateCampaignDeepModeLevel(const TenantData& tenant, bool recordReplay,
                                                                 bool recordStats) {
    const DeepModeLevelGenInput input = CreateDeepModeLevelGenInput();
    return Level::Create(CreateDeepModeLevelConfig(tenant), Campaign->DeepModeGenConfig, input, tenant.GetLevelInput(),
                         recordReplay, recordStats, false, Level::LATEST_REPLAY_VERSION);
}

std::unique_ptr<Level> CampaignData::CreateBonusIslandLevel(const TenantData& tenant, bool recordReplay,
                                                            bool recordStats) {
    if (!Campaign->BonusIslandInput) throw std::logic_error("This campaign has no bonus island.");
    if (BonusIslandPlayed) {
        Base::Log("CampaignData")
            .Warn("Creating bonus island when it has already been played before. You might not want to do that.");
    }
    BonusIslandPlayed = IsPlayingBonusIsland = true;
    const LevelConfig config = CreateLevelConfig(tenant);
    LevelGenInput input = *Campaign->BonusIslandInput;
    input.Seed = SeedFor(SeedPurpose::BonusIsland);
    input.StartingMoney = ActivePlayerLevelStartingMoney();
    auto data = std::make_unique<LevelData>(config, LCPrng::GushmereClassic(input.Seed), tenant.GetLevelInput());
    CurrentSeed = LevelGen::GenerateLevelData(*data, config, Campaign->GenConfig, input, Level::LATEST_REPLAY_VERSION);
    return std::make_unique<Level>(std::move(data), config, recordReplay, recordStats, false);
}

std::unique_ptr<Level> CampaignData::CreateMultiplayerCampaignLevel(const LevelGenInput& levelGenInput, int landPrice,
                                                                    std::span<const std::string> ownedUpgrades,
                                                                    std::span<const SaloonOffer> saloonOffers,
                                                                    bool recordReplay, bool recordStats,
                                                                    const TenantData& tenantData) const {
    auto level = Level::Create(Campaign->CreateMultiplayerLevelConfig(ownedUpgrades, saloonOffers), Campaign->GenConfig,
                               levelGenInput, tenantData.GetLevelInput(), recordReplay, recordStats, false,
                               Level::LATEST_REPLAY_VERSION);
    level->Data().EstatePrice = landPrice;
    return level;
}

}  // namespace Gushmere::Campaign
