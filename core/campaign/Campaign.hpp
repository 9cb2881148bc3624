#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.hpp"
#include "core/campaign/ArtifactMarket.hpp"
#include "core/campaign/CampaignArea.hpp"
#include "core/campaign/CampaignSettings.hpp"
#include "core/campaign/CampaignTown.hpp"
#include "core/campaign/LevelAIConfig.hpp"
#include "core/campaign/SaloonOffer.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenConfig.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/maths/LCPrng.hpp"
#include "core/records/Addition.hpp"

namespace Gushmere::Campaign {

class IStockGenerator;
class IEstateGenerator;

// The misspelling of "Occassion" and "Offet" is part of the campaigns' files.
// clang-format off
#define GUSHMERE_CAMPAIGN_FIELDS(F) \
    F(std::string, Name, {}) \
    F(Addition<std::string>, Story, {}) /* selects the people, streets and dialogues */ \
    F(Addition<std::string>, Map, {}) /* selects the map's picture */ \
    F(Addition<bool>, IsExpert, {}) \
    F(Addition<bool>, HasExclusiveOffers, {}) /* whether the saloon has at most one deal of each trader, and one about each resource */ \
    /* Money and levels */ \
    F(int32_t, TenantStartingMoney, 0) \
    F(int32_t, LevelStartingMoney, 0) \
    F(int32_t, DeepModeStartingMoney, 0) \
    F(std::vector<DeepModeTarget>, DeepModeTargets, {}) \
    F(std::string, LevelConfigName, {}) \
    F(std::string, DeepModeLevelConfigName, {}) \
    F(std::vector<int32_t>, LevelLengths, {}) \
    /* Rivals */ \
    F(std::string, AIConfigName, {}) \
    F(std::vector<std::string>, AIUpgradePreferences, {}) \
    F(int32_t, AIUpgradePreferenceAdd, 0) \
    F(std::vector<AIUpgradeProfile>, AIUpgradeProfiles, {}) \
    /* Loans */ \
    F(int32_t, LoanUnitSize, 0) \
    F(float, LoanInterest, 0) \
    F(float, LoanInterestPerUnit, 0) \
    F(int32_t, MaxBankruptOccasions, 0) \
    /* Land */ \
    F(Gushmere::Campaign::LandAuctionConfig, LandAuctionConfig, {}) \
    F(std::vector<CampaignArea>, Areas, {}) \
    F(std::optional<LevelGenInput>, BonusIslandInput, {}) \
    F(std::string, BonusIslandProvince, {}) \
    F(GamePosition, BonusIslandLocation, {}) \
    F(bool, ShouldGiftBonusIslandWhenWon, false) \
    /* People, buildings, upgrades */ \
    F(std::vector<CampaignTenant>, PossibleTenants, {}) \
    F(int32_t, NumPlayers, 0) \
    F(std::vector<CampaignGuy>, Guys, {}) \
    F(std::vector<CampaignBuilding>, Buildings, {}) \
    F(std::vector<CampaignUpgrade>, Upgrades, {}) \
    F(std::vector<std::string>, SkippedUpgradeTutorials, {}) \
    /* Stocks */ \
    F(std::string, StockExchange, {}) \
    F(std::optional<Gushmere::Campaign::StockGeneratorConfig>, StockGeneratorConfig, {}) \
    /* Saloon and games */ \
    F(std::vector<SaloonOfferDefinition>, SaloonOffers, {}) \
    F(int32_t, FirstHigherLowerOccasion, 0) \
    F(std::vector<int32_t>, HigherLowerPrizes, {}) \
    F(std::vector<int32_t>, HigherLowerCosts, {}) \
    F(int32_t, NumHigherLowerCards, 0) \
    F(std::vector<int32_t>, DiceGameCosts, {}) \
    F(int32_t, MaxDiceGamesPerOccassion, 0) \
    /* Diamonds and artefacts */ \
    F(std::vector<int32_t>, DiamondPricesMin, {}) \
    F(std::vector<int32_t>, DiamondPricesMax, {}) \
    F(Tiers<float>, DiamondPriceVarietyFactors, {}) \
    F(float, DiamondPriceRounding, 0) \
    F(std::vector<Artifact>, Artifacts, {}) \
    F(int32_t, UndergroundMarketSize, 0) \
    F(float, UndergroundBadOfferResetChance, 0) \
    F(std::vector<std::string>, ArtifactSellerNames, {}) \
    /* Settings for deep levels, dynamite and water */ \
    F(std::vector<int32_t>, DeepmodeOccassions, {}) \
    F(int32_t, DynamiteOfferMinPrice, 0) \
    F(int32_t, DynamiteOfferMaxPrice, 0) \
    F(int32_t, DynamiteOffetPriceIncrease, 0) \
    F(int32_t, DynamiteOfferMinAmount, 0) \
    F(int32_t, DynamiteOfferMaxAmount, 0) \
    F(int32_t, StartingDynamiteOfferOccasion, 0) \
    F(int32_t, FirstWaterMapOccasion, 0) \
    F(int32_t, WaterTestDrillMaxCount, 0) \
    F(std::vector<int32_t>, WaterTestDrillPrices, {}) \
    F(Fix32, WaterTestDrillPriceMultiplier, {}) \
    F(int32_t, CompanySwitchAvailableOccasion, 0) \
    F(Fix32, FreeDynamitePerLevel, {}) \
    F(std::optional<Gushmere::Campaign::EstateGeneratorConfig>, EstateGeneratorConfig, {})
// clang-format on

// The goals of one deep level, in tenths of the level's depth units. The secondary goals apply once somebody has passed
// the primary goal.
struct DeepModeTarget {
    struct AIDepthRange {
        GUSHMERE_MEMBERS((Fix64, minDepth), (Fix64, maxDepth))
    };
    GUSHMERE_MEMBERS((Fix64, PrimaryDepthTarget), (Fix64, SecondaryDepthTarget), (Fix32, PrimaryMoneyReward),
                     (int32_t, PrimaryStockReward), (Fix32, SecondaryMoneyReward), (int32_t, SecondaryStockReward),
                     (std::vector<AIDepthRange>, AIDepthRanges))
};

// The description of one campaign, read from a rule text (see CampaignDefinition.hpp). It is immutable during play, so
// that several campaigns can share one.
struct Campaign {
    static constexpr int LEVEL_MONTHS_DEFAULT = 12;
    static constexpr int STARTING_OCCASION = 1;
    static constexpr std::string_view LOCALIZATION_TITLE_PREFIX = "campaign_title_";

    static constexpr const char* RecordName = "Gushmere.Campaign.Campaign";
    GUSHMERE_FIELDS(GUSHMERE_CAMPAIGN_FIELDS)

    // The level rules, loaded from the rule texts that the definition names.
    LevelConfig Config;
    LevelConfig DeepModeConfig;
    LevelGenConfig GenConfig = LevelGenConfig::Classic();
    DeepModeLevelGenConfig DeepModeGenConfig = DeepModeLevelGenConfig::Classic();
    LevelAIConfig AIConfig;

    // The number of years at the start of the campaign in which nobody lends money. Used by some Drillfest campaigns.
    int YearsWithoutLoans = 0;

    std::string TitleLocalizationID() const { return std::string(LOCALIZATION_TITLE_PREFIX) + Name; }
    const std::string& ToString() const { return Name; }

    // --- The calendar (Campaign.cpp). Functions return -1 for a year beyond the last province.
    int NumStartingEstates() const;  // returns the number of starting estates; 0 except on multiplayer maps
    int GetMaxOccasions() const;
    int GetAreaIndex(int occasion) const;
    std::string GetProvince(int occasion) const;  // empty for years beyond the last province
    int ProvinceOrder(std::string_view province) const;
    std::string ProvinceOrdered(int order) const;  // returns the last province if `order` is out of range
    int ProvinceAmount() const { return static_cast<int>(Areas.size()); }
    // Doesn't count the year on the starting estates of multiplayer maps. For the year that players see, use
    // CampaignData::GetStartingOccasionForArea.
    int GetFirstOccasionForProvince(int provinceIndex) const;
    Fix32 MapWidth() const;
    Fix32 MapHeight() const;

    // Returns the centre of the estates that are free in the first year.
    GamePosition FreeLandCentre() const { return {MapWidth() / 2, MapHeight() * 3 / 5}; }

    const Artifact* GetArtifact(std::string_view name) const;  // for other editions
    const CampaignUpgrade* FindUpgrade(std::string_view name) const;
    const CampaignTenant* FindTenant(std::string_view name) const;
    std::unique_ptr<IStockGenerator> GetStockGenerator() const;
    std::unique_ptr<IEstateGenerator> GetEstateGenerator() const;  // the generator keeps a reference to this definition

    // --- The town's offers, drawn from seeds (CampaignOffers.cpp)
    std::vector<SaloonOffer> GenerateSaloonOffers(uint64_t seed, int areaIndex, int occasion) const;
    DynamiteOffer GenerateDynamiteOffer(LCPrng& rng, int timesBoughtBefore) const;
    int GenerateDiamondPrice(uint64_t seed) const;  // -1 if the town doesn't buy diamonds
    float GetTenantInterest(std::span<const SaloonOffer> takenOffers, int loanUnits) const;
    int GetTenantDebt(std::span<const SaloonOffer> takenOffers, int loanUnits) const;

    // Creates the rules of an online level, both for its player and for the server that checks the result. First
    // applies the upgrades in the definition's order, whatever the order of `ownedUpgrades`. Then applies the saloon
    // offers in the order in which they were taken.
    LevelConfig CreateMultiplayerLevelConfig(std::span<const std::string> ownedUpgrades,
                                             std::span<const SaloonOffer> takenOffers) const;
};

using CampaignPtr = std::shared_ptr<const Campaign>;

}  // namespace Gushmere::Campaign
