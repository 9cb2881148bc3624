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

// The properties of a land for single levels. Menus let the player choose each amount within its range.
struct AreaDefinition {
    GUSHMERE_MEMBERS((std::string, campaignConfig),  // the campaign whose rules apply, such as "gushmere"
                     (std::string, provinceName),    // the province, which determines the look
                     (int, seedIndex),               // the last digit of the seeds that belong to this area
                     (int, startingMoney), (int, startingDynamite), (MinMaxIntValue, oilSupplyValue),
                     (MinMaxIntValue, rockSupplyValue), (MinMaxIntValue, hardRockSupplyValue),
                     (MinMaxIntValue, gasSupplyValue), (MinMaxIntValue, waterSupplyValue),
                     (MinMaxIntValue, magmaSupplyValue), (MinMaxIntValue, dynamiteSupplyValue), (bool, hasDiamond),
                     (std::vector<std::string>, startingUpgrades),
                     (int, classicAreaIndex),  // the area of the base campaign that unlocks this area
                     (bool, isBonusIsland), (bool, isVantrel), (bool, isNetherVaults), (bool, IsDeepMode))

    Campaign::Campaign GetCampaign() const;
    LevelConfig GetLevelConfig(const Campaign::Campaign& campaign, bool isDeepMode) const;
    // Returns the starting upgrades that exist in the campaign.
    std::vector<Campaign::CampaignUpgrade> GetStartingUpgrades(const Campaign::Campaign& campaign) const;

    // Returns whether the player has unlocked the area. Each kind of campaign has its own condition.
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

    // Returns all areas, in the order of their seed digits. Private games offer the first five.
    static const std::vector<AreaDefinition>& Get() { return GetContent<AreaDefinitions>("areas").areas; }
};

}  // namespace Gushmere::Client
