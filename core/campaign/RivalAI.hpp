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

// Returns the factor by which a year's earnings and spendings differ from those of a usual level.
Fix64 GetProfitFactor(const LevelAIConfig& config, int occasion, int lastOccasion);

// Returns how much more or less than usual each free estate is worth to rivals, who expect oil beside estates that were
// unusually rich. Later in the game, they rely on this more.
std::vector<float> JudgeEstates(const LandAuctionAIConfig& aiConfig, const Campaign& campaign, const CampaignArea& area,
                                int occasion, std::span<const Estate* const> played,
                                std::span<const Estate* const> available);

// Returns the upgrades to buy, in buying order. aiProfileIndex is -1 for a rival without a profile.
std::vector<const CampaignUpgrade*> GetAIUpgradePreferences(const Campaign& campaign,
                                                            std::vector<std::string> ownedUpgrades, float aiMoney,
                                                            int playerOrder, int occasion, int aiProfileIndex);

// Returns roughly which fraction of their money rivals offer for this year's shares. The fraction grows each year and
// reaches 1 in the last year.
float GetShareOffered(const StockAuctionAIConfig& aiConfig, std::span<const int32_t> levelStocks, int occasion);
// Each rival's offer for the shares, in the order of the tenants.
using RivalBids = std::vector<std::pair<TenantData*, int>>;
RivalBids CalculateRivalBids(const StockAuctionAIConfig& aiConfig, float stocks, CampaignData& data, uint64_t seed);

}  // namespace Gushmere::Campaign::RivalAI
