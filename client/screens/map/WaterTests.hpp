#pragma once
#include <span>
#include <string>

#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Client {

// A year's test drills: there are few, and each costs more than the one before.
struct WaterTests {
    const Campaign::CampaignData& Data;

    // From 0, the driest that there is in this area, to 1.
    static float GetWetness(const Campaign::CampaignData& data, const Campaign::Estate& estate);

    int GetMade() const { return Data.TimesDrilledForWaterThisOccasion; }
    int GetMost() const { return Data.Campaign->WaterTestDrillMaxCount; }
    bool AreUsedUp() const { return GetMade() >= GetMost(); }
    int GetPrice(int test) const;               // the year's first is 0
    int GetCost(int chosen) const;              // of so many next ones
    std::string GetIntroKey(int chosen) const;  // what is said about them
    // What he says about drills that have just come up: he speaks of the wettest.
    std::string GetFindKey(std::span<const int32_t> estates) const;
    bool MayDrill(const Campaign::Estate& estate) const;  // nobody knows yet what it holds
};

}  // namespace Gushmere::Client
