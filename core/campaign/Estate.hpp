#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "base/Fields.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/maths/GamePosition.hpp"

namespace Gushmere::Campaign {

struct Campaign;

// clang-format off
#define GUSHMERE_ESTATE_FIELDS(F) \
    F(int32_t, ID, 0) \
    F(int32_t, AreaIndex, 0) \
    F(GamePosition, Position, {}) \
    F(std::string, Province, {}) \
    F(uint64_t, Seed, 0) \
    F(int32_t, Price, 0) \
    F(std::optional<int32_t>, Profit, {}) \
    F(std::optional<int32_t>, Occasion, {}) \
    F(std::string, TenantName, {}) \
    F(int32_t, OilSupply, 0) \
    F(int32_t, GasSupply, 0) \
    F(int32_t, WaterSupply, 0) \
    F(int32_t, RockAmount, 0) \
    F(int32_t, HardRockAmount, 0) \
    F(int32_t, LavaAmount, 0) \
    F(bool, HasDiamond, false) \
    F(std::optional<bool>, IsStartingEstate, {})
// clang-format on

// A piece of land on the campaign map. Its ID is its index among the campaign's estates.
struct Estate {
    GUSHMERE_FIELDS(GUSHMERE_ESTATE_FIELDS)
    bool Played() const { return Occasion.has_value(); }
    LevelGenInput ToLevelGenInput(const Campaign& campaign) const;
};

}  // namespace Gushmere::Campaign
