#pragma once
#include <cstdint>
#include <vector>

#include "core/level/LevelData.hpp"

// Generates a level's ground from its input. The same input gives the same ground on every machine, so the number and
// the order of random draws must not change. The random generator in LevelData isn't used.
namespace Gushmere::LevelGen {

// Generates the content of a level. Returns the generator's final seed and sets `Initialized`. Throws if the input asks
// for more than a level can hold.
uint64_t GenerateLevelData(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig,
                           const LevelGenInput& input, int replayVersion);
uint64_t GenerateDeepModeLevelData(LevelData& data, const LevelConfig& config, const DeepModeLevelGenConfig& genConfig,
                                   const DeepModeLevelGenInput& input, int replayVersion);

// --- Shared by both modes (LevelGeneration.cpp)

// Describes how a formation grows from its nodes: steps to the side, random offsets and thickness.
struct FormationShape {
    int SegmentSize = 0;   // how many steps a formation grows on average
    Fix32 VerticalFactor;  // the fraction of steps that grow vertically, in cross-shaped formations
    Fix32 GameEdgePadding;
    Fix32 DeltaIMin, DeltaIMax;
    Fix32 DeltaJMin, DeltaJMax;
    Fix32 SidesIMin, SidesIMax;
    Fix32 ThicknessMin, ThicknessMax;
    Fix32 ThicknessMin2;
    Fix32 MinDepth, MaxDepth;
};
struct Formations {
    std::vector<std::vector<Triangle>> Shapes;
    std::vector<LineSegment> OutlineSegments;
};

FormationShape RockShape(const LevelGenConfig& genConfig, Fix32 minDepth, const LayerInput& layer);
void CheckRockCount(int amount, const FormationShape& shape);  // throws if the rocks exceed what a level can hold
Formations GenerateSlither(const LevelConfig& config, LCPrng& random, int amount, const FormationShape& shape);
void AddRocks(LevelData& data, Formations formations, bool hard);
void PrepareHardRocksFound(LevelData& data);

// Returns the additional oil of a level with BonusOilWell.
Fix64 BonusWellOil(const LevelConfig& config, uint64_t seed);
void GenerateBonusWell(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                       const LayerInput& layer, ResourceType resource);
void GenerateRocks(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                   const LayerInput& layer);
void GenerateHardRocks(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                       const LayerInput& layer);
void GenerateLava(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                  const LayerInput& layer);
void GenerateOilWells(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                      const LayerInput& layer);
void GenerateGasWells(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                      const LayerInput& layer);
void GenerateWaterWells(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                        const LayerInput& layer);
void GenerateDiamonds(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                      const LevelGenInput& input);
void GenerateArtifacts(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                       const LevelGenInput& input, const LayerInput& layer);
void GenerateCompanies(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                       int replayVersion);

void GenerateWellShape(Well& well, const LevelGenConfig& genConfig, LCPrng& random);
Fix32 MaxWellRadiusAt(const LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig,
                      GamePosition position, const LayerInput& layer);
bool LavaIntersectsCircle(const LevelData& data, GamePosition position, Fix32 radius);

// --- Only for deep mode (LevelGenerationDeep.cpp)

void GenerateCheckpoint(LevelData& data, int checkpointIndex, const DeepModeLevelGenConfig& genConfig,
                        const LevelConfig& config, const DeepModeLevelGenInput& input, LCPrng& random);
Formations GenerateCross(const LevelConfig& config, LCPrng& random, int amount, const FormationShape& shape);
void GenerateGems(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, Fix32 diamondChance,
                  LCPrng& random, const LayerInput& layer);
// Places diamonds, which players can keep, instead of gems. No deep level has any yet.
void GenerateDiamonds(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, Fix32 diamondChance,
                      LCPrng& random, const LayerInput& layer);

}  // namespace Gushmere::LevelGen
