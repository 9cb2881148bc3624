/*
 * Provides the standard parameters for both modes: the classic ones come from the field list in
 * the header, and the deep ones are a copy with some values replaced and the deep-only fields
 * filled in.
 */
#include "core/level/LevelGenConfig.hpp"

namespace Gushmere {

LevelGenConfig LevelGenConfig::Classic() {
    LevelGenConfig config;
// The value is variadic, because the commas within the braces of WellNumCorners would otherwise
// split it into several arguments.
#define GUSHMERE_SET_CLASSIC(Type, Name, ...) config.Name = __VA_ARGS__;
    GUSHMERE_LEVEL_GEN_CONFIG_FIELDS(GUSHMERE_SET_CLASSIC)
#undef GUSHMERE_SET_CLASSIC
    return config;
}

DeepModeLevelGenConfig DeepModeLevelGenConfig::Classic() {
    DeepModeLevelGenConfig config;
    // Must come first: it overwrites all inherited fields, including the three water values that
    // are changed below.
    static_cast<LevelGenConfig&>(config) = LevelGenConfig::Classic();
    config.WellMaxWaterFactor = Fix32::FromRaw(16384);
    config.WaterWellMinRadius = Fix32(15);
    config.WaterWellMaxRadius = Fix32(18);
    config.OilMultiplierPerCheckpoint = Fix32::FromRaw(55705);
    config.WaterMultiplierPerCheckpoint = Fix32::FromRaw(58982);
    config.WaterMinCheckpointMultiplier = Fix32::FromRaw(19660);
    config.RockMultiplierPerCheckpoint = Fix32::FromRaw(72089);
    config.RockMaxCheckpointMultiplier = Fix32::FromRaw(131072);
    config.RockRandomMultiplierIntensity = Fix32::FromRaw(13107);
    config.RockVerticalFactor = Fix32::FromRaw(26214);
    config.StartDepthHardRockRatio = Fix32::FromRaw(6553);
    config.EndDepthHardRockRatio = Fix32::FromRaw(16384);
    config.HardRockVerticalFactor = Fix32::FromRaw(26214);
    config.StartDepthGemChance = Fix32::FromRaw(65536);
    config.EndDepthGemChance = Fix32::FromRaw(131072);
    return config;
}

}  // namespace Gushmere
