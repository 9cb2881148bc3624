#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/maths/GamePosition.hpp"
#include "core/records/Tiers.hpp"

namespace Gushmere::Campaign {

// clang-format off
#define GUSHMERE_CAMPAIGN_AREA_VERTEX_FIELDS(F) \
    F(GamePosition, Position, {}) \
    F(Fix64, OilSupply, {}) \
    F(Fix64, GasSupply, {}) \
    F(Fix64, WaterSupply, {}) \
    F(Fix32, RockAmount, {}) \
    F(Fix32, HardRockAmount, {}) \
    F(Fix32, LavaAmount, {}) \
    F(Fix32, DiamondAttractiveness, {})

#define GUSHMERE_CAMPAIGN_AREA_FIELDS(F) \
    F(std::string, Province, {}) \
    F(Tiers<CampaignAreaVertex>, Vertices, {}) \
    F(std::vector<int32_t>, TriangleIndices, {}) \
    F(std::vector<GamePosition>, EstatePositions, {}) \
    F(std::vector<GamePosition>, WaterMapBorderVertices, {}) \
    F(Fix64, MinOilSupply, {}) \
    F(Fix64, AvgOilSupply, {}) \
    F(Fix64, MinGasSupply, {}) \
    F(Fix64, AvgGasSupply, {}) \
    F(Fix64, MinWaterSupply, {}) \
    F(Fix64, AvgWaterSupply, {}) \
    F(Fix32, MinRockAmount, {}) \
    F(Fix32, AvgRockAmount, {}) \
    F(Fix32, MinHardRockAmount, {}) \
    F(Fix32, AvgHardRockAmount, {}) \
    F(Fix32, MinLavaAmount, {}) \
    F(Fix32, AvgLavaAmount, {}) \
    F(Fix32, AvgDiamonds, {}) \
    F(std::vector<Fix32>, OilRandomizations, {}) \
    F(Fix64, OilLerpTarget, {}) \
    F(Fix64, OilLerpFactor, {}) \
    F(Fix64, MinOilClamp, {}) \
    F(Fix64, MaxOilClamp, {}) \
    F(Fix64, DesiredTotalOil, {}) \
    F(std::string, DeepModeProvince, {}) \
    F(Fix64, MinRockSupplyPerCheckpoint, {}) \
    F(Fix64, MaxRockSupplyPerCheckpoint, {}) \
    F(Fix64, MinWaterSupplyPerCheckpoint, {}) \
    F(Fix64, MaxWaterSupplyPerCheckpoint, {})
// clang-format on

// A corner of a province's map. An estate's resources are interpolated from the corners around it.
struct CampaignAreaVertex {
    GUSHMERE_FIELDS(GUSHMERE_CAMPAIGN_AREA_VERTEX_FIELDS)
    std::string ToString() const { return Position.ToString(); }
};

// A province: its map, its estates and the resources in its ground.
struct CampaignArea {
    GUSHMERE_FIELDS(GUSHMERE_CAMPAIGN_AREA_FIELDS)
    int GetNumEstates() const { return static_cast<int>(EstatePositions.size()); }
    const std::string& ToString() const { return Province; }
};

}  // namespace Gushmere::Campaign
