#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"
#include "core/campaign/Campaign.hpp"
#include "core/level/LevelConfig.hpp"

namespace Gushmere::Client {

struct MinMaxIntValue {
#define MIN_MAX_INT_FIELDS(F) F(int, minValue, 0) F(int, maxValue, 0)
    GUSHMERE_FIELDS(MIN_MAX_INT_FIELDS)
#undef MIN_MAX_INT_FIELDS
};

// A land for single levels. Menus pick each supply from its range.
struct AreaDefinition {
#define AREA_DEFINITION_FIELDS(F)                                                              \
    F(std::string, campaignConfig, {}) /* the campaign whose rules hold: "gushmere" */         \
    F(std::string, provinceName, {})   /* how it looks */                                      \
    F(int, seedIndex, 0)               /* the last digit of a seed means this area */          \
    F(int, startingMoney, 0)                                                                   \
    F(int, startingDynamite, 0)                                                                \
    F(MinMaxIntValue, oilSupplyValue, {})                                                      \
    F(MinMaxIntValue, rockSupplyValue, {})                                                     \
    F(MinMaxIntValue, hardRockSupplyValue, {})                                                 \
    F(MinMaxIntValue, gasSupplyValue, {})                                                      \
    F(MinMaxIntValue, waterSupplyValue, {})                                                    \
    F(MinMaxIntValue, magmaSupplyValue, {})                                                    \
    F(MinMaxIntValue, dynamiteSupplyValue, {})                                                 \
    F(bool, hasDiamond, false)                                                                 \
    F(std::vector<std::string>, startingUpgrades, {})                                          \
    F(int, classicAreaIndex, 0) /* open once the base campaign has reached its area of this */ \
    F(bool, isBonusIsland, false)                                                              \
    F(bool, isVantrel, false)                                                                  \
    F(bool, isNetherVaults, false)                                                             \
    F(bool, IsDeepMode, false)
    GUSHMERE_FIELDS(AREA_DEFINITION_FIELDS)
#undef AREA_DEFINITION_FIELDS

    Campaign::Campaign GetCampaign() const;
    LevelConfig GetLevelConfig(const Campaign::Campaign& campaign, bool isDeepMode) const;
    // Those of them that the campaign has.
    std::vector<Campaign::CampaignUpgrade> GetStartingUpgrades(const Campaign::Campaign& campaign) const;

    // By the player's progress across campaigns; the first kind that fits decides.
    template <class Progress>
    bool IsAvailable(const Progress& progress) const {
        if (isBonusIsland) return progress.HasWonGushmere;
        if (isVantrel) return progress.HighestVantrelArea > 1;
        if (isNetherVaults) return progress.HighestUndergroundArea > 0;
        return progress.HighestGushmereArea >= classicAreaIndex;
    }
};

struct AreaDefinitions {
#define AREA_DEFINITIONS_FIELDS(F) F(std::vector<AreaDefinition>, areas, {})
    GUSHMERE_FIELDS(AREA_DEFINITIONS_FIELDS)
#undef AREA_DEFINITIONS_FIELDS

    // In the order of their seed digits. Private games offer the first five.
    static const std::vector<AreaDefinition>& Get() { return GetContent<AreaDefinitions>("areas").areas; }
};

}  // namespace Gushmere::Client
