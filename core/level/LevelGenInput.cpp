/*
 * Turns the input for a whole level into the amounts, radii and depths of a single layer. A
 * classic level has one layer, which takes its amounts directly from the input. In deep mode, each
 * layer's amounts are calculated from its index, so that they change with depth, and the rocks are
 * also reduced by a random share that depends only on the seed.
 */
#include "core/level/LevelGenInput.hpp"

#include <array>
#include <cmath>
#include <limits>

#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenConfig.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

// Returns the first number, from 0 to 1, of Knuth's subtractive generator. With large seeds the calculation overflows.
// This must stay the same, because stored levels depend on it.
double FirstKnuthDouble(int32_t seed) {
    constexpr int32_t most = std::numeric_limits<int32_t>::max();
    const auto lift = [](int32_t value) { return value < 0 ? value + most : value; };
    std::array<int32_t, 56> table{};
    // The smallest integer has no positive counterpart, so std::abs can't be used for it.
    int32_t last = 161803398 - (seed == std::numeric_limits<int32_t>::min() ? most : std::abs(seed));
    int32_t next = 1;
    table[55] = last;
    for (size_t i = 1; i < 55; ++i) {
        // As 21 and 55 have no common factor, this reaches each place from 1 to 54 once: 21, 42, 8
        // and so on. Place 55 is already filled, and place 0 stays unused.
        const size_t place = 21 * i % 55;
        table[place] = next;
        next = lift(Raw::Sub(last, next));
        last = table[place];
    }
    for (int round = 0; round < 4; ++round) {
        // Works in place, so the order matters: from i = 25 on, it reads entries that this round
        // has already changed, starting with table[1].
        for (size_t i = 1; i < 56; ++i) table[i] = lift(Raw::Sub(table[i], table[1 + (i + 30) % 55]));
    }
    int32_t drawn = Raw::Sub(table[1], table[22]);
    // Keeps the result below 1.
    if (drawn == most) --drawn;
    return static_cast<double>(lift(drawn)) / most;
}

}  // namespace

LevelGenInput LevelGenInput::SampleInput(uint64_t seed) {
    LevelGenInput input;
    input.Seed = seed;
    input.StartingMoney = 2000;
    input.OilSupply = 1000;
    input.GasSupply = 1000;
    input.WaterSupply = 1000;
    input.RockAmount = 1;
    input.LavaAmount = 1;
    input.Province = "forest";
    return input;
}

LevelGenInput LevelGenInput::EmptyInput() {
    LevelGenInput input;
    input.Empty = true;
    return input;
}

namespace {
LayerInput WithRadii(const LevelGenConfig& genConfig) {
    LayerInput layer;
    layer.OilWellMinRadius = genConfig.OilWellMinRadius;
    layer.OilWellMaxRadius = genConfig.OilWellMaxRadius;
    layer.GasWellMinRadius = genConfig.GasWellMinRadius;
    layer.GasWellMaxRadius = genConfig.GasWellMaxRadius;
    layer.WaterWellMinRadius = genConfig.WaterWellMinRadius;
    layer.WaterWellMaxRadius = genConfig.WaterWellMaxRadius;
    return layer;
}
}  // namespace

LayerInput LayerInput::FromTopLayer(const LevelGenConfig& genConfig, const LevelGenInput& input,
                                    const LevelConfig& config) {
    LayerInput layer = WithRadii(genConfig);
    layer.OilSupply = input.OilSupply;
    layer.GasSupply = input.GasSupply;
    layer.WaterSupply = input.WaterSupply;
    layer.RockAmount = input.RockAmount;
    layer.HardRockAmount = input.HardRockAmount;
    layer.LavaAmount = input.LavaAmount;
    layer.EndingDepth = config.LevelHeight;
    return layer;
}

// Returns 0 for the first layer and 1 for the last. A height of 1000 with a checkpoint distance of
// 300 gives 4 bands, so layer 1 is at 1/3 and layer 3 at 1. There must be at least two bands,
// because the divisor is one less than their number.
Fix32 LayerInput::DepthShare(const LevelConfig& config, int layer) {
    const int bands = TMath::CeilInt((config.LevelHeight / config.DeepModeCheckpointDist).Float());
    return Fix32(layer) / (bands - 1);
}

LayerInput LayerInput::FromDeepLayer(const DeepModeLevelGenConfig& genConfig, const DeepModeLevelGenInput& input,
                                     const LevelConfig& config, int layer) {
    const Fix32 hardShare =
        TMath::Lerp(genConfig.StartDepthHardRockRatio, genConfig.EndDepthHardRockRatio, DepthShare(config, layer));
    const Fix32 rockFactor = Fix32::Min(Fix32::Pow(genConfig.RockMultiplierPerCheckpoint, Fix32(layer)),
                                        genConfig.RockMaxCheckpointMultiplier);
    const float rockBase = (input.RockSupplyPerCheckpoint * rockFactor).Float();
    // All layers of the ground use the same random number, because the generator starts from the same seed each time.
    const double drawn = FirstKnuthDouble(static_cast<int32_t>(static_cast<uint32_t>(input.Seed)));
    // Can only reduce the amount: with an intensity of 0.2, a draw of 0.5 leaves 0.9 of the rocks.
    // Only the lower 32 bits of the seed count here.
    const double share = 1.0 - drawn * static_cast<double>(genConfig.RockRandomMultiplierIntensity.Float());
    const int rocks = Raw::FromReal32(share * static_cast<double>(rockBase));
    const Fix32 waterFactor = Fix32::Max(Fix32::Pow(genConfig.WaterMultiplierPerCheckpoint, Fix32(layer)),
                                         genConfig.WaterMinCheckpointMultiplier);

    LayerInput result = WithRadii(genConfig);
    // Both amounts are rounded down, so their sum can be one less than `rocks`: 45 rocks with a
    // hard share of 0.25 become 33 and 11.
    result.RockAmount = Fix32::FloorToInt(rocks * (Fix32::One() - hardShare));
    result.HardRockAmount = Fix32::FloorToInt(rocks * hardShare);
    result.WaterSupply = Fix32::FloorToInt(input.WaterSupplyPerCheckpoint * waterFactor);
    result.StartingDepth = config.DeepModeCheckpointDist * layer;
    result.EndingDepth = config.DeepModeCheckpointDist * (layer + 1);
    return result;
}

}  // namespace Gushmere
