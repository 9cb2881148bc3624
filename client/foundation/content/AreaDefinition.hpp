#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"
#include "core/campaign/Campaign.hpp"
#include "core/level/LevelConfig.hpp"

namespace Gushmere::Client {

struct MinMaxIntValue {
    GUSHMERE_MEMBERS((int, minValue), (int, maxValue))
};

// Describes a land for single levels. Menus choose each amount within its range.
struct AreaDefinition {
    GUSHMERE_MEMBERS((std::string, campaignConfig),  // the campaign whose rules apply, such as "gushmere"
                     (std::string, provinceName),    // determines the look
                     (int, seedIndex),               // the last digit of the seeds that belong to this area
                     (int, startingMoney), (int, startingDynamite), (MinMaxIntValue, oilSupplyValue),
                     (MinMaxIntValue, rockSupplyValue), (MinMaxIntValue, hardRockSupplyValue),
                     (MinMaxIntValue, gasSupplyValue), (MinMaxIntValue, waterSupplyValue),
                     (MinMaxIntValue, magmaSupplyValue), (MinMaxIntValue, dynamiteSupplyValue), (bool, hasDiamond),
                     (std::vector<std::string>, startingUpgrades),
                     (int, classicAreaIndex),  // unlocked when this area of the base campaign has been reached
                     (bool, isBonusIsland), (bool, isVantrel), (bool, isNetherVaults), (bool, IsDeepMode))

    Campaign::Campaign GetCampaign() const;
    LevelConfig GetLevelConfig(const Campaign::Campaign& campaign, bool isDeepMode) const;
    // Returns the starting upgrades that exist in the campaign.
    std::vector<Campaign::CampaignUpgrade> GetStartingUpgrades(const Campaign::Campaign& campaign) const;

    // Returns whether the area is unlocked. The first matching kind of campaign decides.
    template <class Progress>
    bool IsAvailable(const Progress& progress) const {
        if (isBonusIsland) return progress.HasWonGushmere;
        if (isVantrel) return progress.HighestVantrelArea > 1;
        if (isNetherVaults) return progress.HighestUndergroundArea > 0;
        return progress.HighestGushmereArea >= classicAreaIndex;
    }
};

struct AreaDefinitions {
    GUSHMERE_MEMBERS((std::vector<AreaDefinition>, areas))

    // In the order of their seed digits. Private games offer the first five.
    static const std::vector<AreaDefinition>& Get() { return GetContent<AreaDefinitions>("areas").areas; }
};

}  // namespace Gushmere::Client
