#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "core/campaign/CampaignSettings.hpp"

namespace Gushmere::Campaign {

// Spreads the town's 100 shares over the years in which they are sold.
class IStockGenerator {
public:
    virtual ~IStockGenerator() = default;
    virtual std::vector<int32_t> GenerateLevelStocks(uint64_t seed) const = 0;
};

namespace StockGeneratorBuilder {
std::unique_ptr<IStockGenerator> CreateRandom(int levels, int firstLevel);
std::unique_ptr<IStockGenerator> CreateTiered(std::vector<int32_t> tierSizes, std::vector<int32_t> stockAmounts);
// Works like CreateTiered. The stocks won in deep levels aren't generated, because the campaign itself keeps track of
// them.
std::unique_ptr<IStockGenerator> CreateDeepMode(std::vector<int32_t> tierSizes, std::vector<int32_t> stockAmounts,
                                                const std::vector<DeepModeStockCheckpoint>& deepModeStocks);
std::unique_ptr<IStockGenerator> CreateEmberRush();  // for other editions
}  // namespace StockGeneratorBuilder

}  // namespace Gushmere::Campaign
