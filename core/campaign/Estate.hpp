#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "base/Fields.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/maths/GamePosition.hpp"

namespace Gushmere::Campaign {

struct Campaign;

// A piece of land on the campaign map. Its ID is its index among the campaign's estates.
struct Estate {
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, AreaIndex), (GamePosition, Position), (std::string, Province),
                     (uint64_t, Seed), (int32_t, Price), (std::optional<int32_t>, Profit),
                     (std::optional<int32_t>, Occasion), (std::string, TenantName), (int32_t, OilSupply),
                     (int32_t, GasSupply), (int32_t, WaterSupply), (int32_t, RockAmount), (int32_t, HardRockAmount),
                     (int32_t, LavaAmount), (bool, HasDiamond), (std::optional<bool>, IsStartingEstate))
    bool Played() const { return Occasion.has_value(); }
    LevelGenInput ToLevelGenInput(const Campaign& campaign) const;
};

}  // namespace Gushmere::Campaign
