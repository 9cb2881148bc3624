#pragma once
#include <span>
#include <string>

#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Client {

// The test drills of a year. Their number is limited, and each is more expensive than the previous one.
struct WaterTests {
    const Campaign::CampaignData& Data;

    // Returns how much water an estate has, from 0 for the driest in this area to 1.
    static float GetWetness(const Campaign::CampaignData& data, const Campaign::Estate& estate);

    int GetTestCount() const { return Data.TimesDrilledForWaterThisOccasion; }
    int GetMaxTestCount() const { return Data.Campaign->WaterTestDrillMaxCount; }
    bool IsLimitReached() const { return GetTestCount() >= GetMaxTestCount(); }
    int GetPrice(int test) const;               // the price of a test drill; 0 is the first one of the year
    int GetCost(int chosen) const;              // the total price of the next `chosen` test drills
    std::string GetIntroKey(int chosen) const;  // the key of the text that describes the next `chosen` test drills
    // Returns the key of the text about the result of test drills on these estates. The text depends on the estate with
    // the most water.
    std::string GetFindKey(std::span<const int32_t> estates) const;
    bool MayDrill(const Campaign::Estate& estate) const;  // returns true if the estate's content isn't known yet
};

}  // namespace Gushmere::Client
