/*
 * Defines the parameters of level generation through one list that is expanded several times. Each
 * entry holds a type, a name and the classic value. LevelGenConfig expands the list to declare its
 * members and again to show them to a visitor, and its Classic() expands it to assign the values,
 * so a new entry takes effect in all three places. The deep mode's type inherits these fields and
 * adds its own. Those have no value in the list, so its Classic() has to set each of them by hand.
 */
#pragma once
#include <cstdint>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/Tiers.hpp"

namespace Gushmere {

// Each field with its value for classic levels. Some values are raw fixed-point numbers, because they come from
// truncated single-precision constants, which have no exact decimal form.
// clang-format off
#define GUSHMERE_LEVEL_GEN_CONFIG_FIELDS(F) \
    F(bool, GuaranteeVisibleWell, true) \
    F(int32_t, ArtifactGenAttempts, 200) \
    F(Fix32, ArtifactGameEdgePadding, Fix32(30)) \
    F(Fix32, DiamondGameEdgePadding, Fix32(30)) \
    F(Fix32, OilWellMinRadius, Fix32(22)) \
    F(Fix32, OilWellMaxRadius, Fix32(55)) \
    F(Fix32, GasWellMinRadius, Fix32(22)) \
    F(Fix32, GasWellMaxRadius, Fix32(25)) \
    F(Fix32, WellMaxGasFactor, Fix32::FromRaw(22937)) \
    F(Fix32, WellMaxGasExponent, Fix32(0.5)) \
    F(Fix32, WellGameEdgePadding, Fix32(30)) \
    F(Fix32, WellCompanyIPadding, Fix32(120)) \
    F(Fix32, WellCompanyJPadding, Fix32(100)) \
    F(Fix32, WaterWellMinRadius, Fix32(22)) \
    F(Fix32, WaterWellMaxRadius, Fix32(18)) \
    F(Fix32, WellMaxWaterFactor, Fix32::FromRaw(18350)) \
    F(Fix32, WellMaxWaterExponent, Fix32(0.5)) \
    F(Fix32, WellMaxOilFactor, Fix32::FromRaw(26214)) \
    F(Tiers<int32_t>, WellNumCorners, {4, 5, 5, 5, 6, 6, 6, 7, 7, 8}) \
    F(Fix32, WellMinStartingAngle, Fix32(0)) \
    F(Fix32, WellMaxStartingAngle, Fix32::FromRaw(411774)) \
    F(Fix32, WellAngleOffsetFactor, Fix32::FromRaw(19660)) \
    F(Fix32, WellEdgeLengthFactor, Fix32::FromRaw(52428)) \
    F(Fix32, WellMinBorderThickness, Fix32(3)) \
    F(Fix32, WellMaxBorderThickness, Fix32(7)) \
    F(Fix32, WellMaxRadiusFitFactor, Fix32::FromRaw(54591)) \
    F(Fix32, RockMinDepth, Fix32(100)) \
    F(Fix32, HardRockMinDepth, Fix32(100)) \
    F(Fix32, RockGameEdgePadding, Fix32(10)) \
    F(Fix32, RockDeltaIMin, Fix32(20)) \
    F(Fix32, RockDeltaIMax, Fix32(30)) \
    F(Fix32, RockDeltaJMin, Fix32(-15)) \
    F(Fix32, RockDeltaJMax, Fix32(15)) \
    F(Fix32, RockSidesIMin, Fix32(-5)) \
    F(Fix32, RockSidesIMax, Fix32(5)) \
    F(Fix32, RockThicknessMin, Fix32(10)) \
    F(Fix32, RockThicknessMax, Fix32(40)) \
    F(Fix32, RockThicknessMin2, Fix32(2)) \
    F(int32_t, RockSegmentSize, 5) \
    F(Fix32, LavaMinDepth, Fix32(100)) \
    F(Fix32, LavaGameEdgePadding, Fix32(10)) \
    F(Fix32, LavaDeltaIMin, Fix32(14)) \
    F(Fix32, LavaDeltaIMax, Fix32(16)) \
    F(Fix32, LavaDeltaJMin, Fix32(-4)) \
    F(Fix32, LavaDeltaJMax, Fix32(4)) \
    F(Fix32, LavaSidesIMin, Fix32(-1)) \
    F(Fix32, LavaSidesIMax, Fix32(1)) \
    F(Fix32, LavaThicknessMin, Fix32(14)) \
    F(Fix32, LavaThicknessMax, Fix32(16)) \
    F(Fix32, LavaThicknessMin2, Fix32(2)) \
    F(int32_t, LavaSegmentSize, 9) \
    F(int32_t, LavaMaxAttempts, 20) \
    F(int32_t, CompanyAmount, 2) \
    F(int32_t, CompanyNumFluctuators, 3) \
    F(Fix32, CompanyOilMinEquilibrium, Fix32::FromRaw(45875)) \
    F(Fix32, CompanyOilMaxEquilibrium, Fix32::FromRaw(58982)) \
    F(Fix32, CompanyOilMinAmplitude, Fix32::FromRaw(6553)) \
    F(Fix32, CompanyOilMaxAmplitude, Fix32::FromRaw(19660)) \
    F(Fix32, CompanyOilMinPeriod, Fix32::FromRaw(10922885)) \
    F(Fix32, CompanyOilMaxPeriod, Fix32::FromRaw(21845114)) \
    F(Fix32, CompanyOilMinPhase, Fix32(0)) \
    F(Fix32, CompanyOilMaxPhase, Fix32(1)) \
    F(Fix32, CompanyPetrolMinEquilibrium, Fix32::FromRaw(150732)) \
    F(Fix32, CompanyPetrolMaxEquilibrium, Fix32(2.5)) \
    F(Fix32, CompanyPetrolMinAmplitude, Fix32::FromRaw(19660)) \
    F(Fix32, CompanyPetrolMaxAmplitude, Fix32::FromRaw(45875)) \
    F(Fix32, CompanyPetrolMinPeriod, Fix32::FromRaw(10922885)) \
    F(Fix32, CompanyPetrolMaxPeriod, Fix32::FromRaw(21845114)) \
    F(Fix32, CompanyPetrolMinPhase, Fix32(0)) \
    F(Fix32, CompanyPetrolMaxPhase, Fix32(1)) \
    F(Fix32, CompanyWaterMinEquilibrium, Fix32::FromRaw(45875)) \
    F(Fix32, CompanyWaterMaxEquilibrium, Fix32::FromRaw(58982)) \
    F(Fix32, CompanyWaterMinAmplitude, Fix32::FromRaw(6553)) \
    F(Fix32, CompanyWaterMaxAmplitude, Fix32::FromRaw(19660)) \
    F(Fix32, CompanyWaterMinPeriod, Fix32::FromRaw(10922885)) \
    F(Fix32, CompanyWaterMaxPeriod, Fix32::FromRaw(21845114)) \
    F(Fix32, CompanyWaterMinPhase, Fix32(0)) \
    F(Fix32, CompanyWaterMaxPhase, Fix32(1))
// clang-format on

// The parameters of level generation: sizes, distances and the buyers' price curves. All are 0 or empty at first.
struct LevelGenConfig {
    // Ignores the classic values in the list, so a default-constructed object isn't a usable
    // classic config: its CompanyAmount, for example, is 0 instead of 2. Start from Classic() and
    // change single fields afterwards.
    GUSHMERE_LEVEL_GEN_CONFIG_FIELDS(GUSHMERE_DECLARE_ZERO)
    template <class Self, class Visitor>
    static void Fields(Self& self, Visitor&& visitor) {
        // Visits the fields in the order of the list, which is also the order of their
        // declaration. Moving an entry changes what a visitor sees first, which matters to any
        // visitor that depends on positions. As Self is a template parameter, the same function
        // accepts const and mutable objects.
        GUSHMERE_LEVEL_GEN_CONFIG_FIELDS(GUSHMERE_SHOW_FIELD)
    }
    // The derived type has a static function with the same name, which hides this one. The type
    // named in the call therefore decides which set of values is returned.
    static LevelGenConfig Classic();
};

// Adds the values that change with depth. For rocks and water, LayerInput::FromDeepLayer raises
// the multiplier to the power of the layer's index and then applies the limit: with a rock
// multiplier of 1.5 and a maximum of 2, layers 0, 1 and 2 get the factors 1, 1.5 and 2 (instead of
// 2.25). The hard rock ratios are the two ends of a linear transition from the first layer to the
// last.
struct DeepModeLevelGenConfig : LevelGenConfig {
    // The parentheses around each pair keep its comma from separating macro arguments. A field
    // that is added here also needs a line in Classic(), or it stays 0.
    GUSHMERE_DERIVED_MEMBERS(LevelGenConfig, (Fix32, OilMultiplierPerCheckpoint), (Fix32, WaterMultiplierPerCheckpoint),
                             (Fix32, WaterMinCheckpointMultiplier), (Fix32, RockMultiplierPerCheckpoint),
                             (Fix32, RockMaxCheckpointMultiplier), (Fix32, RockRandomMultiplierIntensity),
                             (Fix32, RockVerticalFactor), (Fix32, StartDepthHardRockRatio),
                             (Fix32, EndDepthHardRockRatio), (Fix32, HardRockVerticalFactor),
                             (Fix32, StartDepthGemChance), (Fix32, EndDepthGemChance))
    static DeepModeLevelGenConfig Classic();
};

}  // namespace Gushmere
