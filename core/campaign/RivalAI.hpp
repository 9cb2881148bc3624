#pragma once
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "core/campaign/CampaignData.hpp"

// Decides for computer rivals, whose levels aren't simulated: what a level costs and earns them, what they buy and what
// they bid. All randomness comes from stored seeds.
namespace Gushmere::Campaign::RivalAI {

int CalculateSpendings(const LevelAIConfig& config, const LevelConfig& level, uint64_t seed);
int CalculateEarnings(const LevelAIConfig& config, const LevelConfig& level, int oil, int gas, int water, uint64_t seed,
                      Fix64 oilFraction);

// Returns the upgrades to buy, in buying order. aiProfileIndex is -1 for a rival without a profile.
std::vector<const CampaignUpgrade*> GetAIUpgradePreferences(const Campaign& campaign,
                                                            std::vector<std::string> ownedUpgrades, float aiMoney,
                                                            int playerOrder, int occasion, int aiProfileIndex);

// Returns roughly which fraction of their money rivals offer for this year's shares. The fraction grows each year and
// reaches 1 in the last year.
float GetShareOffered(const StockAuctionAIConfig& aiConfig, const CampaignData& data);
// Each rival's offer for the shares, in the order of the tenants.
using RivalBids = std::vector<std::pair<TenantData*, int>>;
RivalBids CalculateRivalBids(const StockAuctionAIConfig& aiConfig, float stocks, CampaignData& data, uint64_t seed);

}  // namespace Gushmere::Campaign::RivalAI
