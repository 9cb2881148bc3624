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

struct MultiplayerEstateGeneratorConfig {
    GUSHMERE_MEMBERS((Tiers<CampaignAreaVertex>, AreaVertices), (Tiers<GamePosition>, StartingEstates),
                     (Fix64, MinOilSupply), (Fix64, AvgOilSupply), (std::optional<Fix32>, StartingRockAmount),
                     (std::optional<Fix32>, StartingHardRockAmount), (std::string, StartingProvince))
};

// Type is "Classic" or "Multiplayer". Only "Multiplayer" uses the other fields.
struct EstateGeneratorConfig {
    GUSHMERE_MEMBERS((std::string, Type), (float, EstateDistanceFactor), (float, EstateDistanceWeight, 1.0f),
                     (int32_t, NumAveragingRounds, 1),
                     (std::optional<MultiplayerEstateGeneratorConfig>, MultiplayerConfig))
};

// The price steps of land auctions: from each threshold on, bids rise by the matching increment.
struct LandAuctionConfig {
    GUSHMERE_MEMBERS((int32_t, BidStart), (std::vector<int32_t>, BidThresholds), (std::vector<int32_t>, BidIncrements))
    bool Valid() const;
    static LandAuctionConfig Classic() { return {2000, {0, 5500, 11500}, {1000, 2000, 3000}}; }
    friend bool operator==(const LandAuctionConfig&, const LandAuctionConfig&) = default;
};

// How rivals rank estates.
struct LandAuctionAIConfig {
    GUSHMERE_MEMBERS((float, RivalRiskFactorBase), (float, RivalRiskFactorMin), (float, RivalRiskFactorMax),
                     (float, RivalRiskFactorOccasionMultiplier), (float, RivalEstateInfluenceRadiusFactor),
                     (float, RivalEstateUnaffordablePrio), (float, RivalEstatePricePrioFactor),
                     (float, RivalEstatePrioRandomness))
    static LandAuctionAIConfig Classic() { return {0.25f, 0.27f, 0.55f, 0.0075f, 0.2f, -200000, -1, 1000}; }
    static LandAuctionAIConfig Multiplayer() { return {0.25f, 0.27f, 0.55f, 0.025f, 0.3f, -200000, -1, 1000}; }
};

// How much of their money rivals spend on shares. The online campaign uses the first three fields only.
struct StockAuctionAIConfig {
    GUSHMERE_MEMBERS((float, AIBalanceFactorStart), (float, AIBalanceFactorEnd), (float, AIBalanceFactorVariation),
                     (float, AIMaxOverbidFactor), (float, AIMaxOverbidFactorVariation))
    static StockAuctionAIConfig Classic() { return {0.3f, 1.0f, 0.1f, 1.03f, 0.02f}; }
};

struct DeepModeStockCheckpoint {
    GUSHMERE_MEMBERS((int32_t, Depth), (int32_t, Stocks))
};

// Type is "Random", "Tiered" or "DeepMode".
struct StockGeneratorConfig {
    GUSHMERE_MEMBERS((std::string, Type), (int32_t, FirstLevel), (std::vector<DeepModeStockCheckpoint>, DeepModeStocks),
                     (std::vector<int32_t>, TierSizes), (std::vector<int32_t>, StockAmounts))
};

}  // namespace Gushmere::Campaign
