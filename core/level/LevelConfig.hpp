#pragma once
#include <cstdint>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/Tiers.hpp"

namespace Gushmere {

// clang-format off
#define GUSHMERE_LEVEL_CONFIG_FIELDS(F) \
    /* Time, calendar and world */ \
    F(Fix32, TickDelay, {}) \
    F(Tiers<int32_t>, Calendar, {}) \
    F(int32_t, LastMonth, {}) \
    F(Fix32, LevelDuration, {}) \
    F(Fix32, LevelHalfWidth, {}) \
    F(Fix32, LevelHeight, {}) \
    /* Settings for reservoirs and spillage */ \
    F(Fix32, WellOilFactor, {}) \
    F(Fix32, WellGasFactor, {}) \
    F(Fix32, WellWaterFactor, {}) \
    F(Fix32, OilSupplyMargin, {}) \
    F(Fix32, SpillageFineFactor, {}) \
    F(Fix32, SpillageFineInitial, {}) \
    F(Fix32, SpillageFinePerUnit, {}) \
    /* Rigs */ \
    F(Fix32, RigHalfWidth, {}) \
    F(Fix32, RigPrice, {}) \
    F(Fix32, RigOilCapacity, {}) \
    F(Fix32, RigRequiredFreeSpace, {}) \
    F(Fix32, RigSpillageChance, {}) \
    F(Fix32, RigTimer, {}) \
    F(Fix32, RigFillPredictionPositiveFactor, {}) \
    F(Fix32, RigFillPredictionNegativeFactor, {}) \
    F(Fix32, RigFillPredictionWagonFactor, {}) \
    F(Tiers<Fix32>, RigSpeedPrice, {}) \
    F(Fix32, RigDrillPrice, {}) \
    /* Dynamite */ \
    F(Fix32, DynamitePrice, {}) \
    F(Fix32, DynamiteInnerExplosionRadius, {}) \
    F(Fix32, DynamiteOuterExplosionRadius, {}) \
    F(bool, DynamiteRevealsGround, {}) \
    F(Fix32, DynamiteExplosionDelay, {}) \
    /* Refinery */ \
    F(Fix32, RefineryHalfWidth, {}) \
    F(Fix32, RefineryElbowOffset, {}) \
    F(Fix32, RefineryPrice, {}) \
    F(Fix32, RefinerySpeedMultiplier, {}) \
    F(Fix32, RefineryOilConsumption, {}) \
    F(Fix32, RefineryPetrolProduction, {}) \
    F(Fix32, RefineryWaterConsumption, {}) \
    F(Fix32, RefineryOilStorage, {}) \
    F(Fix32, RefineryWaterStorage, {}) \
    F(Fix32, RefineryPetrolStorage, {}) \
    F(Fix32, RefineryOilBurnRate, {}) \
    F(Fix32, RefineryWaterEvaporationRate, {}) \
    F(Fix32, RefineryOilLeakRate, {}) \
    F(Fix32, RefineryPetrolLeakRate, {}) \
    F(Fix32, RefineryWaterLeakRate, {}) \
    F(Fix32, RefineryOverheatTimer, {}) \
    F(bool, RefineryExplodedWagonTargetable, {}) \
    F(Fix32, RefineryExplodedProductionMultiplier, {}) \
    F(bool, RefineryRepairable, {}) \
    F(Fix32, RefineryRepairCost, {}) \
    F(Fix32, RefineryBoostProductionMultiplier, {}) \
    /* Silos and super silos */ \
    F(Fix32, SiloHalfWidth, {}) \
    F(Tiers<Fix32>, SiloPrice, {}) \
    F(Tiers<Fix32>, SiloOilStorage, {}) \
    F(Fix32, SiloConversionPrice, {}) \
    F(Fix32, SuperSiloUpgradeTier, {}) \
    F(Fix32, SuperSiloUpgradeDistance, {}) \
    F(Fix32, SuperSiloHalfWidth, {}) \
    F(Fix32, SuperSiloOilStorage, {}) \
    F(Fix32, SuperSiloPrice, {}) \
    /* Elbows */ \
    F(Fix32, ElbowMinDistance, {}) \
    F(Fix32, ElbowPrice, {}) \
    F(Fix32, ElbowWrapPrice, {}) \
    F(Fix32, ElbowOilStorage, {}) \
    F(Fix32, ElbowGasStorage, {}) \
    F(Fix32, ElbowWaterStorage, {}) \
    F(Fix32, ElbowMaxBranch, {}) \
    /* Pipes */ \
    F(Tiers<Fix32>, PipeUnitPrice, {}) \
    F(Tiers<Fix32>, PipeDrillSpeed, {}) \
    F(Tiers<Fix32>, PipeOilTransfer, {}) \
    F(Tiers<Fix32>, PipeGasTransfer, {}) \
    F(Tiers<Fix32>, PipeWaterTransfer, {}) \
    F(Fix32, PipeGasPushAmount, {}) \
    F(Fix32, PipeFogUncoverRange, {}) \
    F(Fix32, PipeFogUncoverIntensity, {}) \
    F(Fix32, PipeCollisionUncoverRange, {}) \
    F(Fix32, PipeCollisionFogUncoverIntensity, {}) \
    F(Fix32, PipeCollisionCorrection, {}) \
    /* Wagons */ \
    F(Fix32, WagonPrice, {}) \
    F(Tiers<Fix32>, WagonUpgradePrice, {}) \
    F(Tiers<Fix32>, WagonTransfer, {}) \
    F(Tiers<Fix32>, WagonOilStorage, {}) \
    F(Fix32, WagonHerd, {}) \
    F(Tiers<Fix32>, WagonMaxSpeed, {}) \
    F(Tiers<Fix32>, WagonAcceleration, {}) \
    F(Tiers<Fix32>, WagonDeceleration, {}) \
    F(Fix32, WagonRigRange, {}) \
    F(Fix32, WagonRange, {}) \
    F(Fix32, WagonMaxTransferSpeed, {}) \
    F(Fix32, WagonMaxOffset, {}) \
    F(Fix32, WagonBrakingDistanceFactor, {}) \
    F(Fix32, WagonMaxSpeedWharfing, {}) \
    F(Fix32, WagonShowCounter, {}) \
    /* Settings for the wagons' AI, and for the places where idle wagons wait */ \
    F(Fix32, SiloIdleSpotDistance, {}) \
    F(Fix32, RigIdleSpotDistance, {}) \
    F(Fix32, WagonAIInterval, {}) \
    F(Fix32, WagonAIIgnorePrio, {}) \
    F(Fix32, WagonAIRigRoomPrioFactor, {}) \
    F(Fix32, WagonAIRigFillPrioExponent, {}) \
    F(Fix32, WagonAIRigFillPrioFactor, {}) \
    F(Fix32, WagonAIRigOverflowPrio, {}) \
    F(Fix32, WagonAIRigOverflowPrioFactor, {}) \
    F(Fix32, WagonAIRigPipeFlowPrioFactor, {}) \
    F(Fix32, WagonAISiloDistancePrioFactor, {}) \
    F(Fix32, WagonAIUnloadSiloFillPrio, {}) \
    F(Fix32, WagonAIUnloadSiloFillPrioFactor, {}) \
    F(Fix32, WagonAILoadSiloFillPrio, {}) \
    F(Fix32, WagonAILoadSiloFillPrioFactor, {}) \
    F(Fix32, WagonAISiloPrioWagonFactor, {}) \
    F(Fix32, WagonAICompanyPrioFactor, {}) \
    F(Fix32, IdleSpotExistingWagonPrio, {}) \
    F(Fix32, IdleSpotObjectDistancePrio, {}) \
    F(Fix32, IdleSpotObjectDistancePrioFactor, {}) \
    F(Fix32, IdleSpotMaxObjectDistance, {}) \
    F(Fix32, WagonAIRefineryDistancePrioFactor, {}) \
    F(Fix32, WagonAIUnloadRefineryFillPrio, {}) \
    F(Fix32, WagonAIUnloadRefineryFillPrioFactor, {}) \
    F(Fix32, WagonAIUnloadRefineryWaterFillPrio, {}) \
    F(Fix32, WagonAIUnloadRefineryWaterFillPrioFactor, {}) \
    F(Fix32, WagonAIRefineryPrioWagonFactor, {}) \
    F(Fix32, WagonAILoadRefineryOilFillPrio, {}) \
    F(Fix32, WagonAILoadRefineryOilFillPrioFactor, {}) \
    F(Fix32, WagonAILoadRefineryPetrolFillPrio, {}) \
    F(Fix32, WagonAILoadRefineryPetrolFillPrioFactor, {}) \
    /* Moles */ \
    F(Fix32, MoleCells, {}) \
    F(Fix32, MoleCellTime, {}) \
    F(Fix32, MoleCellTimeItemFactor, {}) \
    F(Fix32, MoleSpeed, {}) \
    F(Fix32, MoleHorizontalDistance, {}) \
    F(Fix32, MoleVerticalDistance, {}) \
    F(Fix32, MoleMinDistance, {}) \
    F(Fix32, MoleGasRadiusSquared, {}) \
    F(Fix32, MoleWaterRadiusSquared, {}) \
    F(Fix32, MoleLavaRadiusSquared, {}) \
    F(Fix32, MoleHardRockRadiusSquared, {}) \
    F(Fix32, MoleHardRockMinDistanceSquared, {}) \
    F(Fix32, MolePickupDiamond, {}) \
    F(Fix32, MolePickupArtifact, {}) \
    F(Fix32, MolePickupGem, {}) \
    F(Fix32, MoleStartDelay, {}) \
    F(Fix32, MolePrice, {}) \
    F(Fix32, MoleMargin, {}) \
    F(Fix32, MoleUncoverTickDelay, {}) \
    F(Fix32, MoleSearchRangeMultiplier, Fix32::One()) \
    F(Fix32, MoleSpeedMultiplier, Fix32::One()) \
    F(Fix32, FreeWaterMole, {}) \
    /* Scanners */ \
    F(Fix32, ScannerBasePrice, {}) \
    F(Fix32, ScannerBaseRadius, {}) \
    F(Fix32, ScannerRadiusPrice, {}) \
    F(Fix32, ScannerGrowSpeed, {}) \
    F(Fix32, ScannerMaxRadius, {}) \
    F(Fix32, ScannerMotionReductionFactor, {}) \
    F(Fix32, ScannerMaxMotionIncrease, {}) \
    F(Fix32, ScannerMotionFactor, {}) \
    F(Fix32, ScannerGrowthMotionThreshold, {}) \
    F(Fix32, ScannerTimeGrowSpeed, {}) \
    F(Fix32, ScannerPriceExponent, {}) \
    F(Fix32, ScannerLifetime, {}) \
    F(Fix32, ScannerUncoverIntensity, {}) \
    F(Fix32, ScannerUncoverInterval, {}) \
    /* Buyers (companies) */ \
    F(Fix32, CompanyHalfWidth, {}) \
    F(Tiers<Fix32>, CompanyMinPrices, {Fix32::Zero(), Fix32::Zero()}) \
    F(Tiers<Fix32>, CompanyMinPetrolPrices, {Fix32::Zero(), Fix32::Zero()}) \
    F(Tiers<Fix32>, CompanyMinWaterPrices, {Fix32::Zero(), Fix32::Zero()}) \
    F(Fix32, CompanyMaxGasTransfer, {}) \
    F(Fix32, CompanyGasSellFactor, {}) \
    F(Tiers<Fix32>, CompanyMinGasPriceChange, {}) \
    F(Tiers<Fix32>, CompanyMinGasPriceChangeThreshold, {}) \
    F(Tiers<Fix32>, CompanyMaxGasPriceChange, {}) \
    F(Tiers<Fix32>, CompanyMaxGasPriceChangeThreshold, {}) \
    F(Fix32, CompanyElbowDistance, {}) \
    F(Fix32, CompanyElbowUncoverRange, {}) \
    F(Fix32, CompanyElbowUncoverIntensity, {}) \
    F(Tiers<Fix32>, CompanyElbowAvailable, {Fix32::Zero(), Fix32::Zero()}) \
    F(Tiers<Fix32>, CompanySwitchAvailable, {Fix32::Zero(), Fix32::Zero()}) \
    F(Fix32, CompanyDealStart, {}) \
    F(Fix32, CompanyDealReduction, {}) \
    /* Heat */ \
    F(Fix32, ThermalGasGrowth, {}) \
    F(Fix32, ElbowHeatCooldownFactor, {}) \
    F(Fix32, ElbowLavaHeat, {}) \
    F(Fix32, ElbowConverterToggleDelay, {}) \
    F(Fix32, PipeHeatCooldownFactorPerLength, {}) \
    F(Fix32, HeatTransferMin, {}) \
    F(Fix32, HeatTransferFactor, {}) \
    F(Fix32, HeatOilSpeedModifier, {}) \
    F(Fix32, HeatConversionCost, {}) \
    F(Fix32, HeatConversionAmount, {}) \
    F(Fix32, HeatConversionEfficiency, {}) \
    F(Fix32, HeatConversionDelay, {}) \
    F(Fix32, HeatGrowthThreshold, {}) \
    F(Fix32, HeatGrowthExponent, {}) \
    F(Fix32, HeatGasGrowth, {}) \
    F(Fix32, HeatResistance, {}) \
    /* Ground and fog */ \
    F(Fix32, GroundCellSize, {}) \
    F(Fix32, GroundVisibilityStartFactor, {}) \
    F(Fix32, GroundVisibilityFullMonth, {}) \
    /* Dowsers */ \
    F(Fix32, DowserDistancePerSearch, {}) \
    F(Fix32, DowserMaxSearchDepthFactor, {}) \
    F(Fix32, DowserBaseSearchTimes, {}) \
    F(Fix32, DowserMinSearchTimes, {}) \
    F(Fix32, DowserMaxSearchTimes, {}) \
    F(Fix32, DowserDeltaSearchTimesMin, {}) \
    F(Fix32, DowserDeltaSearchTimesMax, {}) \
    F(Fix32, DowserDepthOffsetFactor, {}) \
    F(Fix32, DowserNoWellSearchTimes, {}) \
    F(Fix32, DowserWaypointDistanceBase, {}) \
    F(Fix32, DowserWaypointTotalFactor, {}) \
    F(Fix32, DowserWaypointDistanceFactor, {}) \
    F(Fix32, DowserInset, {}) \
    F(Fix32, DowserInsetFactor, {}) \
    F(Fix32, DowserWaitTimeFactor, {}) \
    F(Fix32, DowserSpeed, {}) \
    F(Fix32, DowserPrice, {}) \
    F(Fix32, DowserPriorityDepthFactor, {}) \
    F(Fix32, DowserPriorityDistanceFactor, {}) \
    F(Fix32, DowserPriorityDepthExponent, {}) \
    /* End-of-level fog clearing */ \
    F(Fix32, FogRemoverDuration, {}) \
    F(Fix32, FogRemoverFastFactor, {}) \
    F(Fix32, FogRemoverPerforateStartFraction, {}) \
    F(Fix32, FogRemoverPerforateEndFraction, {}) \
    F(Fix32, FogRemoverWipeStartFraction, {}) \
    F(Fix32, FogRemoverWipeEndFraction, {}) \
    F(Fix32, FogRemoverNumHoles, {}) \
    F(Fix32, FogRemoverMinHoleSize, {}) \
    F(Fix32, FogRemoverMaxHoleSize, {}) \
    F(Fix32, FogRemoverRepelSteps, {}) \
    F(Fix32, FogRemoverRepelStrength, {}) \
    F(Fix32, FogRemoverTimeIntensityFactor, {}) \
    F(Fix32, FogRemoverMaxWipeOffset, {}) \
    F(Fix32, FogRemoverMinWipeRadius, {}) \
    F(Fix32, FogRemoverMaxWipeRadius, {}) \
    /* Settings for the bonuses at the end of a level */ \
    F(Fix32, EarlyWithdrawalBonus, {}) \
    F(Fix32, OilDepletedBonus, {}) \
    F(Fix32, GasDepletedBonus, {}) \
    F(Fix32, WaterDepletedBonus, {}) \
    F(Fix32, NoSpillageBonus, {}) \
    F(Fix32, AllOilSoldBonus, {}) \
    /* Loans */ \
    F(Fix32, LoanUnitAmount, {}) \
    F(Fix32, LoanMonthlyInterest, {}) \
    F(Fix32, LoanInterestFactor, {}) \
    /* Collectables and starting items */ \
    F(Fix32, ArtifactRadius, {}) \
    F(Fix32, DiamondRadius, {}) \
    F(Fix32, GemRadius, {}) \
    F(int32_t, StartingDiamonds, {}) \
    F(Fix32, ExtraDaysFromDiamond, {}) \
    F(Fix32, InstantStartingDowsers, {}) \
    F(Fix32, UncoverDiamondRadius, {}) \
    F(Fix32, UncoverArtifactRadius, {}) \
    F(Fix32, UncoverDiamondIntensity, {}) \
    F(Fix32, UncoverArtifactIntensity, {}) \
    F(Fix32, BonusStartingMoney, {}) \
    F(Fix32, CompanyChangeProductTime, {}) \
    /* Water drilling */ \
    F(Fix32, WaterOilCombinedTransferMultiplier, {}) \
    F(Fix32, DrillWaterCostMultiplier, {}) \
    F(Fix32, DrillWaterRockCostMultiplier, {}) \
    F(Fix32, DrillWaterSpeedMultiplier, {}) \
    F(Fix32, DrillWaterConsumption, {}) \
    F(int32_t, StartingRigCount, {}) \
    /* Deep mode */ \
    F(bool, IsDeepMode, {}) \
    F(Fix32, DeepModeDepthRewardMultiplier, {}) \
    F(Fix32, DeepModeGemReward, {}) \
    F(Fix32, DeepModeLayerReward, {}) \
    F(Fix32, RockDrillingCost, {}) \
    F(Fix32, DeepModeCheckpointDist, {}) \
    F(Fix32, DeepModeRockCostPredictionPrecision, {}) \
    F(Fix32, DeepModeCheckpointCameraOffset, {}) \
    F(Fix32, RockDrillingSpeedMultiplier, {}) \
    F(Fix32, WaterGaugeMaxDistance, {}) \
    F(Fix64, DepthTarget, {}) \
    F(Fix32, DepthTargetMoneyReward, {}) \
    F(int32_t, DepthTargetStockReward, {})
// clang-format on

// The rules of a level: all prices, sizes, rates, limits and switches. A level only reads them. Campaigns copy the
// record and apply named edits to the copy. Copies are deep.
struct LevelConfig {
    // Most settings start out empty or zero, which isn't enough to run a level. The calendar code
    // throws if LastMonth is below 1 or beyond the Calendar, and LoanUnitAmount is a divisor once
    // there is debt. Each list of gas price changes needs as many entries as its list of
    // thresholds, which must ascend. Settings per company default to two zeros, so that the
    // indices 0 and 1 exist, and the two mole multipliers default to 1, which leaves a product
    // unchanged. Rates such as CompanyMaxGasTransfer are multiplied by TickDelay where they are
    // used, so they don't depend on the length of a tick.
    static constexpr const char* RecordName = "Gushmere.LevelConfig";  // identifies this type of record in messages
    GUSHMERE_FIELDS(GUSHMERE_LEVEL_CONFIG_FIELDS)
};

}  // namespace Gushmere
