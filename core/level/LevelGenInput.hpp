#pragma once
#include <cstdint>
#include <string>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"

namespace Gushmere {

struct LevelConfig;
struct LevelGenConfig;
struct DeepModeLevelGenConfig;

// The input from which a level is generated.
struct LevelGenInput {
    GUSHMERE_MEMBERS((uint64_t, Seed), (bool, Empty), (int32_t, StartingMoney), (int32_t, OilSupply),
                     (int32_t, GasSupply), (int32_t, WaterSupply), (int32_t, RockAmount), (int32_t, HardRockAmount),
                     (int32_t, LavaAmount), (bool, HasDiamond), (std::string, Artifact), (bool, BonusOilWell),
                     (std::string, Province))
    static LevelGenInput SampleInput(uint64_t seed);
    static LevelGenInput SampleInput(int seed) { return SampleInput(static_cast<uint64_t>(int64_t{seed})); }
    static LevelGenInput EmptyInput();
};

struct DeepModeLevelGenInput {
    GUSHMERE_MEMBERS((uint64_t, Seed), (int32_t, StartingMoney), (int32_t, RockSupplyPerCheckpoint),
                     (int32_t, WaterSupplyPerCheckpoint), (std::string, Province))
};

// What the player brings along into the level.
struct TenantLevelInput {
    GUSHMERE_MEMBERS((int32_t, OwnedDynamites))
};

// The input for generating one layer of the ground. An ordinary level has a single layer, deep mode has one for each
// checkpoint.
struct LayerInput {
    int OilSupply = 0;
    int GasSupply = 0;
    int WaterSupply = 0;
    Fix32 StartingDepth;
    Fix32 EndingDepth;
    Fix32 OilWellMinRadius;
    Fix32 OilWellMaxRadius;
    Fix32 GasWellMinRadius;
    Fix32 GasWellMaxRadius;
    Fix32 WaterWellMinRadius;
    Fix32 WaterWellMaxRadius;
    int RockAmount = 0;
    int HardRockAmount = 0;
    int LavaAmount = 0;

    static LayerInput FromTopLayer(const LevelGenConfig& genConfig, const LevelGenInput& input,
                                   const LevelConfig& config);
    static LayerInput FromDeepLayer(const DeepModeLevelGenConfig& genConfig, const DeepModeLevelGenInput& input,
                                    const LevelConfig& config, int layer);
    // Returns the depth of a layer as a fraction, from 0 for the first layer to 1 for the last.
    static Fix32 DepthShare(const LevelConfig& config, int layer);
};

}  // namespace Gushmere
