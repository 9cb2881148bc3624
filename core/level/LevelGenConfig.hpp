#pragma once
#include <cstdint>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/Tiers.hpp"

namespace Gushmere {

// clang-format off
#define GUSHMERE_LEVEL_GEN_CONFIG_FIELDS(F) \
    F(bool, GuaranteeVisibleWell, {}) \
    F(int32_t, ArtifactGenAttempts, {}) \
    F(Fix32, ArtifactGameEdgePadding, {}) \
    F(Fix32, DiamondGameEdgePadding, {}) \
    F(Fix32, OilWellMinRadius, {}) \
    F(Fix32, OilWellMaxRadius, {}) \
    F(Fix32, GasWellMinRadius, {}) \
    F(Fix32, GasWellMaxRadius, {}) \
    F(Fix32, WellMaxGasFactor, {}) \
    F(Fix32, WellMaxGasExponent, {}) \
    F(Fix32, WellGameEdgePadding, {}) \
    F(Fix32, WellCompanyIPadding, {}) \
    F(Fix32, WellCompanyJPadding, {}) \
    F(Fix32, WaterWellMinRadius, {}) \
    F(Fix32, WaterWellMaxRadius, {}) \
    F(Fix32, WellMaxWaterFactor, {}) \
    F(Fix32, WellMaxWaterExponent, {}) \
    F(Fix32, WellMaxOilFactor, {}) \
    F(Tiers<int32_t>, WellNumCorners, {}) \
    F(Fix32, WellMinStartingAngle, {}) \
    F(Fix32, WellMaxStartingAngle, {}) \
    F(Fix32, WellAngleOffsetFactor, {}) \
    F(Fix32, WellEdgeLengthFactor, {}) \
    F(Fix32, WellMinBorderThickness, {}) \
    F(Fix32, WellMaxBorderThickness, {}) \
    F(Fix32, WellMaxRadiusFitFactor, {}) \
    F(Fix32, RockMinDepth, {}) \
    F(Fix32, HardRockMinDepth, {}) \
    F(Fix32, RockGameEdgePadding, {}) \
    F(Fix32, RockDeltaIMin, {}) \
    F(Fix32, RockDeltaIMax, {}) \
    F(Fix32, RockDeltaJMin, {}) \
    F(Fix32, RockDeltaJMax, {}) \
    F(Fix32, RockSidesIMin, {}) \
    F(Fix32, RockSidesIMax, {}) \
    F(Fix32, RockThicknessMin, {}) \
    F(Fix32, RockThicknessMax, {}) \
    F(Fix32, RockThicknessMin2, {}) \
    F(int32_t, RockSegmentSize, {}) \
    F(Fix32, LavaMinDepth, {}) \
    F(Fix32, LavaGameEdgePadding, {}) \
    F(Fix32, LavaDeltaIMin, {}) \
    F(Fix32, LavaDeltaIMax, {}) \
    F(Fix32, LavaDeltaJMin, {}) \
    F(Fix32, LavaDeltaJMax, {}) \
    F(Fix32, LavaSidesIMin, {}) \
    F(Fix32, LavaSidesIMax, {}) \
    F(Fix32, LavaThicknessMin, {}) \
    F(Fix32, LavaThicknessMax, {}) \
    F(Fix32, LavaThicknessMin2, {}) \
    F(int32_t, LavaSegmentSize, {}) \
    F(int32_t, LavaMaxAttempts, {}) \
    F(int32_t, CompanyAmount, {}) \
    F(int32_t, CompanyNumFluctuators, {}) \
    F(Fix32, CompanyOilMinEquilibrium, {}) \
    F(Fix32, CompanyOilMaxEquilibrium, {}) \
    F(Fix32, CompanyOilMinAmplitude, {}) \
    F(Fix32, CompanyOilMaxAmplitude, {}) \
    F(Fix32, CompanyOilMinPeriod, {}) \
    F(Fix32, CompanyOilMaxPeriod, {}) \
    F(Fix32, CompanyOilMinPhase, {}) \
    F(Fix32, CompanyOilMaxPhase, {}) \
    F(Fix32, CompanyPetrolMinEquilibrium, {}) \
    F(Fix32, CompanyPetrolMaxEquilibrium, {}) \
    F(Fix32, CompanyPetrolMinAmplitude, {}) \
    F(Fix32, CompanyPetrolMaxAmplitude, {}) \
    F(Fix32, CompanyPetrolMinPeriod, {}) \
    F(Fix32, CompanyPetrolMaxPeriod, {}) \
    F(Fix32, CompanyPetrolMinPhase, {}) \
    F(Fix32, CompanyPetrolMaxPhase, {}) \
    F(Fix32, CompanyWaterMinEquilibrium, {}) \
    F(Fix32, CompanyWaterMaxEquilibrium, {}) \
    F(Fix32, CompanyWaterMinAmplitude, {}) \
    F(Fix32, CompanyWaterMaxAmplitude, {}) \
    F(Fix32, CompanyWaterMinPeriod, {}) \
    F(Fix32, CompanyWaterMaxPeriod, {}) \
    F(Fix32, CompanyWaterMinPhase, {}) \
    F(Fix32, CompanyWaterMaxPhase, {})
// clang-format on

// The parameters of level generation: sizes, distances and the buyers' price curves.
struct LevelGenConfig {
    GUSHMERE_FIELDS(GUSHMERE_LEVEL_GEN_CONFIG_FIELDS)
    static LevelGenConfig Classic();
};

struct DeepModeLevelGenConfig : LevelGenConfig {
    GUSHMERE_DERIVED_MEMBERS(LevelGenConfig, (Fix32, OilMultiplierPerCheckpoint), (Fix32, WaterMultiplierPerCheckpoint),
                             (Fix32, WaterMinCheckpointMultiplier), (Fix32, RockMultiplierPerCheckpoint),
                             (Fix32, RockMaxCheckpointMultiplier), (Fix32, RockRandomMultiplierIntensity),
                             (Fix32, RockVerticalFactor), (Fix32, StartDepthHardRockRatio),
                             (Fix32, EndDepthHardRockRatio), (Fix32, HardRockVerticalFactor),
                             (Fix32, StartDepthGemChance), (Fix32, EndDepthGemChance))
    static DeepModeLevelGenConfig Classic();
};

}  // namespace Gushmere
