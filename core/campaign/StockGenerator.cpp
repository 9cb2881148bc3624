#include "core/campaign/StockGenerator.hpp"

#include <stdexcept>

#include "core/maths/LCPrng.hpp"

namespace Gushmere::Campaign {
namespace {

constexpr int TotalStocks = 100;

// Distributes the town's shares at random over the years from `firstLevel` on. Each year gets at least one, and later
// years usually get more.
class RandomStockGenerator : public IStockGenerator {
public:
    RandomStockGenerator(int levels, int firstLevel) : levels(levels), firstLevel(firstLevel) {
        if (firstLevel < 0 || firstLevel >= levels) {
            throw std::invalid_argument("FirstLevel is later than the last occasion.");
        }
    }

    std::vector<int32_t> GenerateLevelStocks(uint64_t seed) const override {
        LCPrng random = LCPrng::GushmereClassic(seed);
        std::vector<int32_t> stocks(static_cast<size_t>(levels), 1);
        for (int i = 0; i < firstLevel; ++i) stocks[static_cast<size_t>(i)] = 0;
        const int remaining = TotalStocks - (levels - firstLevel);
        const int half = remaining / 2;
        const auto last = static_cast<float>(levels - 1);
        for (int i = 0; i < half; ++i) {
            ++stocks[static_cast<size_t>(random.IntRange(static_cast<float>(firstLevel), last))];
        }
        for (int i = half; i < remaining; ++i) {
            const int lower = random.IntRange(static_cast<float>(firstLevel), last);
            ++stocks[static_cast<size_t>(random.IntRange(static_cast<float>(lower), last))];
        }
        return stocks;
    }

    static int GetCurrentStocksRemaining(int stocksRemaining) { return stocksRemaining; }  // for other editions

private:
    int levels;
    int firstLevel;
};

class TieredStockGenerator : public IStockGenerator {
public:
    TieredStockGenerator(std::vector<int32_t> tierSizes, std::vector<int32_t> stockAmounts)
        : tierSizes(std::move(tierSizes)), stockAmounts(std::move(stockAmounts)) {
        if (this->stockAmounts.size() < this->tierSizes.size()) {
            throw std::invalid_argument("Every tier of stocks needs an amount.");
        }
    }

    std::vector<int32_t> GenerateLevelStocks(uint64_t) const override {
        std::vector<int32_t> stocks;
        for (size_t tier = 0; tier < tierSizes.size(); ++tier) {
            for (int i = 0; i < tierSizes[tier]; ++i) stocks.push_back(stockAmounts[tier]);
        }
        return stocks;
    }

private:
    std::vector<int32_t> tierSizes;
    std::vector<int32_t> stockAmounts;
};

class DeepModeStockGenerator : public TieredStockGenerator {
public:
    using TieredStockGenerator::TieredStockGenerator;
    static int GetCurrentStocksRemaining(int stocksRemaining) { return stocksRemaining; }  // for other editions
};

}  // namespace

namespace StockGeneratorBuilder {

std::unique_ptr<IStockGenerator> CreateRandom(int levels, int firstLevel) {
    return std::make_unique<RandomStockGenerator>(levels, firstLevel);
}

std::unique_ptr<IStockGenerator> CreateTiered(std::vector<int32_t> tierSizes, std::vector<int32_t> stockAmounts) {
    return std::make_unique<TieredStockGenerator>(std::move(tierSizes), std::move(stockAmounts));
}

std::unique_ptr<IStockGenerator> CreateDeepMode(std::vector<int32_t> tierSizes, std::vector<int32_t> stockAmounts,
                                                const std::vector<DeepModeStockCheckpoint>&) {
    return std::make_unique<DeepModeStockGenerator>(std::move(tierSizes), std::move(stockAmounts));
}

std::unique_ptr<IStockGenerator> CreateEmberRush() { return CreateTiered({15, 11, 3, 1}, {0, 5, 10, 15}); }

}  // namespace StockGeneratorBuilder
}  // namespace Gushmere::Campaign
