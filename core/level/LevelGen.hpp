#pragma once
#include <cstdint>

#include "core/level/LevelData.hpp"

// Fills a fresh level state from its generation input. Both return the generator's final seed and set Initialized.
namespace Gushmere::LevelGen {

uint64_t GenerateLevelData(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig,
                           const LevelGenInput& input, int replayVersion);
uint64_t GenerateDeepModeLevelData(LevelData& data, const LevelConfig& config, const DeepModeLevelGenConfig& genConfig,
                                   const DeepModeLevelGenInput& input, int replayVersion);

}  // namespace Gushmere::LevelGen
