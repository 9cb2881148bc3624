#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"
#include "engine/maths/Random.hpp"

// Whole campaigns in which the rivals' model plays every seat, the human's too.
namespace Gushmere::Client {

struct SimulatedTenantOccasionData {
    int TenantProfileIndex = -1;
    float Profit = 0;  // of the ordinary level
    bool DidDeepMode = false;
    float DepthReached = 0;  // in metres; 0 in years without a deep level
    float DeepModeProfit = 0;
    int LandPrice = 0;
    int LandOil = 0;                      // what lies in it
    std::vector<std::string> Inventions;  // that he owned when the year began
};

struct SimulatedOccasionData {
    int Occasion = 0;                                      // when the year began
    std::vector<SimulatedTenantOccasionData> TenantDatas;  // in the order of the tenants, also of those who are out
};

struct SimulatedCampaignData {
    std::vector<SimulatedOccasionData> OccasionDatas;
};

// Plays by rules that were made ready for a campaign (CampaignManager::PrepareRules), from its first year to its end.
SimulatedCampaignData SimulateCampaign(const Gushmere::Campaign::CampaignPtr& rules, Engine::Random& random);

}  // namespace Gushmere::Client
