#pragma once
#include <cstdint>
#include <string>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"

namespace Gushmere {

struct LevelConfig;
struct LevelGenConfig;
struct DeepModeLevelGenConfig;

// clang-format off
#define GUSHMERE_LEVEL_GEN_INPUT_FIELDS(F) \
    F(uint64_t, Seed, 0) \
    F(bool, Empty, false) \
    F(int32_t, StartingMoney, 0) \
    F(int32_t, OilSupply, 0) \
    F(int32_t, GasSupply, 0) \
    F(int32_t, WaterSupply, 0) \
    F(int32_t, RockAmount, 0) \
    F(int32_t, HardRockAmount, 0) \
    F(int32_t, LavaAmount, 0) \
    F(bool, HasDiamond, false) \
    F(std::string, Artifact, {}) \
    F(bool, BonusOilWell, false) \
    F(std::string, Province, {})

#define GUSHMERE_DEEP_MODE_LEVEL_GEN_INPUT_FIELDS(F) \
    F(uint64_t, Seed, 0) \
    F(int32_t, StartingMoney, 0) \
    F(int32_t, RockSupplyPerCheckpoint, 0) \
    F(int32_t, WaterSupplyPerCheckpoint, 0) \
    F(std::string, Province, {})
// clang-format on

// The input from which a level is generated.
struct LevelGenInput {
    GUSHMERE_FIELDS(GUSHMERE_LEVEL_GEN_INPUT_FIELDS)
    static LevelGenInput SampleInput(uint64_t seed);
    static LevelGenInput SampleInput(int seed) { return SampleInput(static_cast<uint64_t>(int64_t{seed})); }
    static LevelGenInput EmptyInput();
};

struct DeepModeLevelGenInput {
    GUSHMERE_FIELDS(GUSHMERE_DEEP_MODE_LEVEL_GEN_INPUT_FIELDS)
};

// What the player brings along into the level.
struct TenantLevelInput {
    int32_t OwnedDynamites = 0;
    GUSHMERE_SHOW(OwnedDynamites)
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
