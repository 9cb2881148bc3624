#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/campaign/CampaignArea.hpp"
#include "core/records/Tiers.hpp"

// The parts of a campaign's definition that describe its map, its auctions and its shares. They contain only data.
namespace Gushmere::Campaign {

// clang-format off
#define GUSHMERE_MULTIPLAYER_ESTATE_GENERATOR_CONFIG_FIELDS(F) \
    F(Tiers<CampaignAreaVertex>, AreaVertices, {}) \
    F(Tiers<GamePosition>, StartingEstates, {}) \
    F(Fix64, MinOilSupply, {}) \
    F(Fix64, AvgOilSupply, {}) \
    F(std::optional<Fix32>, StartingRockAmount, {}) \
    F(std::optional<Fix32>, StartingHardRockAmount, {}) \
    F(std::string, StartingProvince, {})

#define GUSHMERE_ESTATE_GENERATOR_CONFIG_FIELDS(F) \
    F(std::string, Type, {}) \
    F(float, EstateDistanceFactor, 0.0f) \
    F(float, EstateDistanceWeight, 1.0f) \
    F(int32_t, NumAveragingRounds, 1) \
    F(std::optional<MultiplayerEstateGeneratorConfig>, MultiplayerConfig, {})

#define GUSHMERE_LAND_AUCTION_CONFIG_FIELDS(F) \
    F(int32_t, BidStart, 0) \
    F(std::vector<int32_t>, BidThresholds, {}) \
    F(std::vector<int32_t>, BidIncrements, {})

#define GUSHMERE_LAND_AUCTION_AI_CONFIG_FIELDS(F) \
    F(float, RivalRiskFactorBase, 0) \
    F(float, RivalRiskFactorMin, 0) \
    F(float, RivalRiskFactorMax, 0) \
    F(float, RivalRiskFactorOccasionMultiplier, 0) \
    F(float, RivalEstateInfluenceRadiusFactor, 0) \
    F(float, RivalEstateUnaffordablePrio, 0) \
    F(float, RivalEstatePricePrioFactor, 0) \
    F(float, RivalEstatePrioRandomness, 0)

#define GUSHMERE_STOCK_AUCTION_AI_CONFIG_FIELDS(F) \
    F(float, AIBalanceFactorStart, 0) \
    F(float, AIBalanceFactorEnd, 0) \
    F(float, AIBalanceFactorVariation, 0) \
    F(float, AIMaxOverbidFactor, 0) \
    F(float, AIMaxOverbidFactorVariation, 0)

#define GUSHMERE_DEEP_MODE_STOCK_CHECKPOINT_FIELDS(F) \
    F(int32_t, Depth, 0) \
    F(int32_t, Stocks, 0)

#define GUSHMERE_STOCK_GENERATOR_CONFIG_FIELDS(F) \
    F(std::string, Type, {}) \
    F(int32_t, FirstLevel, 0) \
    F(std::vector<DeepModeStockCheckpoint>, DeepModeStocks, {}) \
    F(std::vector<int32_t>, TierSizes, {}) \
    F(std::vector<int32_t>, StockAmounts, {})
// clang-format on

struct MultiplayerEstateGeneratorConfig {
    GUSHMERE_FIELDS(GUSHMERE_MULTIPLAYER_ESTATE_GENERATOR_CONFIG_FIELDS)
};

// Type is "Classic" or "Multiplayer". Only "Multiplayer" uses the other fields.
struct EstateGeneratorConfig {
    GUSHMERE_FIELDS(GUSHMERE_ESTATE_GENERATOR_CONFIG_FIELDS)
};

// The price steps of land auctions: from each threshold on, bids rise by the matching increment.
struct LandAuctionConfig {
    GUSHMERE_FIELDS(GUSHMERE_LAND_AUCTION_CONFIG_FIELDS)
    bool Valid() const;
    static LandAuctionConfig Classic() { return {2000, {0, 5500, 11500}, {1000, 2000, 3000}}; }
    friend bool operator==(const LandAuctionConfig&, const LandAuctionConfig&) = default;
};

// How rivals rank estates.
struct LandAuctionAIConfig {
    GUSHMERE_FIELDS(GUSHMERE_LAND_AUCTION_AI_CONFIG_FIELDS)
    static LandAuctionAIConfig Classic() { return {0.25f, 0.27f, 0.55f, 0.0075f, 0.2f, -200000, -1, 1000}; }
    static LandAuctionAIConfig Multiplayer() { return {0.25f, 0.27f, 0.55f, 0.025f, 0.3f, -200000, -1, 1000}; }
};

// How much of their money rivals spend on shares. The online campaign uses the first three fields only.
struct StockAuctionAIConfig {
    GUSHMERE_FIELDS(GUSHMERE_STOCK_AUCTION_AI_CONFIG_FIELDS)
    static StockAuctionAIConfig Classic() { return {0.3f, 1.0f, 0.1f, 1.03f, 0.02f}; }
};

struct DeepModeStockCheckpoint {
    GUSHMERE_FIELDS(GUSHMERE_DEEP_MODE_STOCK_CHECKPOINT_FIELDS)
};

// Type is "Random", "Tiered" or "DeepMode".
struct StockGeneratorConfig {
    GUSHMERE_FIELDS(GUSHMERE_STOCK_GENERATOR_CONFIG_FIELDS)
};

}  // namespace Gushmere::Campaign
