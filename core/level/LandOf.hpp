#pragma once
#include "core/level/LevelGenInput.hpp"

namespace Gushmere {

// Creates a level's input from any record that describes an estate with the same field names, or such a record from a
// level's input. Fields that `record` lacks stay 0.
template <class Land = LevelGenInput, class Record>
Land LandOf(const Record& record) {
    Land land;
    land.Seed = record.Seed;
    land.OilSupply = record.OilSupply;
    land.GasSupply = record.GasSupply;
    land.RockAmount = record.RockAmount;
    land.LavaAmount = record.LavaAmount;
    land.Province = record.Province;
    if constexpr (requires { record.WaterSupply; }) land.WaterSupply = record.WaterSupply;
    if constexpr (requires { record.HardRockAmount; }) land.HardRockAmount = record.HardRockAmount;
    if constexpr (requires { record.HasDiamond; }) land.HasDiamond = record.HasDiamond;
    if constexpr (requires { record.StartingMoney; }) land.StartingMoney = record.StartingMoney;
    return land;
}

}  // namespace Gushmere
