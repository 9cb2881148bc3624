#pragma once
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"
#include "engine/maths/Random.hpp"

// Plays whole campaigns with the rivals' model in all seats, including the human player's.
namespace Gushmere::Client {

struct SimulatedTenantOccasionData {
    int TenantProfileIndex = -1;
    float Profit = 0;  // the profit from the ordinary level, without that from a deep level
    bool DidDeepMode = false;
    float DepthReached = 0;  // in metres; 0 in years without a deep level
    float DeepModeProfit = 0;
    int LandPrice = 0;
    int LandOil = 0;                      // the amount of oil in the land
    std::vector<std::string> Inventions;  // the upgrades owned at the beginning of the year
};

struct SimulatedOccasionData {
    int Occasion = 0;  // the year to which the data belongs
    // One entry for each tenant, in their usual order, including those who were knocked out.
    std::vector<SimulatedTenantOccasionData> TenantDatas;
};

struct SimulatedCampaignData {
    std::vector<SimulatedOccasionData> OccasionDatas;
};

// Plays a campaign from its first year to its end, with rules from CampaignManager::PrepareRules.
SimulatedCampaignData SimulateCampaign(const Gushmere::Campaign::CampaignPtr& rules, Engine::Random& random);

}  // namespace Gushmere::Client
