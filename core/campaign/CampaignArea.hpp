/*
 * Describes the provinces of a campaign as plain data: each area combines a map of vertices with
 * its estate positions and with figures for the resources in its ground. The number of estates
 * follows from the list of positions, and CampaignData derives from it how many years an area
 * lasts.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/maths/GamePosition.hpp"
#include "core/records/Tiers.hpp"

namespace Gushmere::Campaign {

// A corner of a province's map. An estate's resources are interpolated from the corners around it.
struct CampaignAreaVertex {
    // Each entry gives a type and a name, and the methods use these names as ordinary data
    // members.
    GUSHMERE_MEMBERS((GamePosition, Position), (Fix64, OilSupply), (Fix64, GasSupply), (Fix64, WaterSupply),
                     (Fix32, RockAmount), (Fix32, HardRockAmount), (Fix32, LavaAmount), (Fix32, DiamondAttractiveness))
    std::string ToString() const { return Position.ToString(); }
};

// A province: its map, its estates and the resources in its ground.
struct CampaignArea {
    // EstatePositions has one entry per estate, so adding or removing a position also shifts the
    // years in which later areas start.
    GUSHMERE_MEMBERS((std::string, Province), (Tiers<CampaignAreaVertex>, Vertices),
                     (std::vector<int32_t>, TriangleIndices), (std::vector<GamePosition>, EstatePositions),
                     (std::vector<GamePosition>, WaterMapBorderVertices), (Fix64, MinOilSupply), (Fix64, AvgOilSupply),
                     (Fix64, MinGasSupply), (Fix64, AvgGasSupply), (Fix64, MinWaterSupply), (Fix64, AvgWaterSupply),
                     (Fix32, MinRockAmount), (Fix32, AvgRockAmount), (Fix32, MinHardRockAmount),
                     (Fix32, AvgHardRockAmount), (Fix32, MinLavaAmount), (Fix32, AvgLavaAmount), (Fix32, AvgDiamonds),
                     (std::vector<Fix32>, OilRandomizations), (Fix64, OilLerpTarget), (Fix64, OilLerpFactor),
                     (Fix64, MinOilClamp), (Fix64, MaxOilClamp), (Fix64, DesiredTotalOil),
                     (std::string, DeepModeProvince), (Fix64, MinRockSupplyPerCheckpoint),
                     (Fix64, MaxRockSupplyPerCheckpoint), (Fix64, MinWaterSupplyPerCheckpoint),
                     (Fix64, MaxWaterSupplyPerCheckpoint))
    int GetNumEstates() const { return static_cast<int>(EstatePositions.size()); }
    // Returns a reference to the member, which is valid only as long as the area exists.
    const std::string& ToString() const { return Province; }
};

}  // namespace Gushmere::Campaign
