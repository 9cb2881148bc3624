#include "core/level/LevelGenConfig.hpp"

namespace Gushmere {

// Returns the sizes and distances for classic levels. Some values are raw fixed-point numbers, because they come from
// truncated single-precision constants, which have no exact decimal form.
LevelGenConfig LevelGenConfig::Classic() {
    LevelGenConfig config;
    config.GuaranteeVisibleWell = true;
    config.ArtifactGenAttempts = 200;
    config.ArtifactGameEdgePadding = Fix32(30);
    config.DiamondGameEdgePadding = Fix32(30);
    config.OilWellMinRadius = Fix32(22);
    config.OilWellMaxRadius = Fix32(55);
    config.GasWellMinRadius = Fix32(22);
    config.GasWellMaxRadius = Fix32(25);
    config.WellMaxGasFactor = Fix32::FromRaw(22937);
    config.WellMaxGasExponent = Fix32(0.5);
    config.WellGameEdgePadding = Fix32(30);
    config.WellCompanyIPadding = Fix32(120);
    config.WellCompanyJPadding = Fix32(100);
    config.WaterWellMinRadius = Fix32(22);
    config.WaterWellMaxRadius = Fix32(18);
    config.WellMaxWaterFactor = Fix32::FromRaw(18350);
    config.WellMaxWaterExponent = Fix32(0.5);
    config.WellMaxOilFactor = Fix32::FromRaw(26214);
    config.WellNumCorners = {4, 5, 5, 5, 6, 6, 6, 7, 7, 8};
    config.WellMinStartingAngle = Fix32(0);
    config.WellMaxStartingAngle = Fix32::FromRaw(411774);
    config.WellAngleOffsetFactor = Fix32::FromRaw(19660);
    config.WellEdgeLengthFactor = Fix32::FromRaw(52428);
    config.WellMinBorderThickness = Fix32(3);
    config.WellMaxBorderThickness = Fix32(7);
    config.WellMaxRadiusFitFactor = Fix32::FromRaw(54591);
    config.RockMinDepth = Fix32(100);
    config.HardRockMinDepth = Fix32(100);
    config.RockGameEdgePadding = Fix32(10);
    config.RockDeltaIMin = Fix32(20);
    config.RockDeltaIMax = Fix32(30);
    config.RockDeltaJMin = Fix32(-15);
    config.RockDeltaJMax = Fix32(15);
    config.RockSidesIMin = Fix32(-5);
    config.RockSidesIMax = Fix32(5);
    config.RockThicknessMin = Fix32(10);
    config.RockThicknessMax = Fix32(40);
    config.RockThicknessMin2 = Fix32(2);
    config.RockSegmentSize = 5;
    config.LavaMinDepth = Fix32(100);
    config.LavaGameEdgePadding = Fix32(10);
    config.LavaDeltaIMin = Fix32(14);
    config.LavaDeltaIMax = Fix32(16);
    config.LavaDeltaJMin = Fix32(-4);
    config.LavaDeltaJMax = Fix32(4);
    config.LavaSidesIMin = Fix32(-1);
    config.LavaSidesIMax = Fix32(1);
    config.LavaThicknessMin = Fix32(14);
    config.LavaThicknessMax = Fix32(16);
    config.LavaThicknessMin2 = Fix32(2);
    config.LavaSegmentSize = 9;
    config.LavaMaxAttempts = 20;
    config.CompanyAmount = 2;
    config.CompanyNumFluctuators = 3;
    config.CompanyOilMinEquilibrium = Fix32::FromRaw(45875);
    config.CompanyOilMaxEquilibrium = Fix32::FromRaw(58982);
    config.CompanyOilMinAmplitude = Fix32::FromRaw(6553);
    config.CompanyOilMaxAmplitude = Fix32::FromRaw(19660);
    config.CompanyOilMinPeriod = Fix32::FromRaw(10922885);
    config.CompanyOilMaxPeriod = Fix32::FromRaw(21845114);
    config.CompanyOilMinPhase = Fix32(0);
    config.CompanyOilMaxPhase = Fix32(1);
    config.CompanyPetrolMinEquilibrium = Fix32::FromRaw(150732);
    config.CompanyPetrolMaxEquilibrium = Fix32(2.5);
    config.CompanyPetrolMinAmplitude = Fix32::FromRaw(19660);
    config.CompanyPetrolMaxAmplitude = Fix32::FromRaw(45875);
    config.CompanyPetrolMinPeriod = Fix32::FromRaw(10922885);
    config.CompanyPetrolMaxPeriod = Fix32::FromRaw(21845114);
    config.CompanyPetrolMinPhase = Fix32(0);
    config.CompanyPetrolMaxPhase = Fix32(1);
    config.CompanyWaterMinEquilibrium = Fix32::FromRaw(45875);
    config.CompanyWaterMaxEquilibrium = Fix32::FromRaw(58982);
    config.CompanyWaterMinAmplitude = Fix32::FromRaw(6553);
    config.CompanyWaterMaxAmplitude = Fix32::FromRaw(19660);
    config.CompanyWaterMinPeriod = Fix32::FromRaw(10922885);
    config.CompanyWaterMaxPeriod = Fix32::FromRaw(21845114);
    config.CompanyWaterMinPhase = Fix32(0);
    config.CompanyWaterMaxPhase = Fix32(1);
    return config;
}

DeepModeLevelGenConfig DeepModeLevelGenConfig::Classic() {
    DeepModeLevelGenConfig config;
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
