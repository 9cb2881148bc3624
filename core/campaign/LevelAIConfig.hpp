/*
 * Lists the numbers from which RivalAI estimates the result of a rival's level. EstimateAIProfit
 * copies the campaign's configuration, lets the tenant's upgrades edit the copy and passes it to
 * CalculateSpendings and CalculateEarnings, which draw random values between the Min and Max
 * fields. A factor derived from ProfitModifiers then scales both results.
 */
#pragma once
#include <cstdint>
#include <vector>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"

namespace Gushmere::Campaign {

// clang-format off
#define GUSHMERE_LEVEL_AI_CONFIG_FIELDS(F) \
    F(std::vector<ProfitModifier>, ProfitModifiers, {}) \
    F(Fix32, OilConversion, {}) \
    F(Fix32, GasGrowthFactor, {}) \
    F(Fix32, GasGrowthBase, {}) \
    F(Fix32, GasSupplyPriceFactor, {}) \
    F(Fix32, GasFoundFactorMin, {}) \
    F(Fix32, GasFoundFactorMax, {}) \
    F(Fix32, GasFoundFactorAdd, {}) \
    F(Fix32, WaterFoundFactorMin, {}) \
    F(Fix32, WaterFoundFactorMax, {}) \
    F(Fix32, WaterFoundFactorAdd, {}) \
    F(Fix32, OilFoundFactorMin, {}) \
    F(Fix32, OilFoundFactorMax, {}) \
    F(Fix32, OilFoundFactorAdd, {}) \
    F(Fix32, OilMinedFactorMin, {}) \
    F(Fix32, OilMinedFactorMax, {}) \
    F(Fix32, OilMinedFactorAdd, {}) \
    F(Fix32, OilSoldFactorMin, {}) \
    F(Fix32, OilSoldFactorMax, {}) \
    F(Fix32, OilSoldFactorAdd, {}) \
    F(Fix32, OilRefinedFactorMin, {}) \
    F(Fix32, OilRefinedFactorMax, {}) \
    F(Fix32, OilRefinedFactorAdd, {}) \
    F(Fix32, OilSalePriceMin, {}) \
    F(Fix32, OilSalePriceMax, {}) \
    F(Fix32, OilSalePriceAdd, {}) \
    F(Fix32, OilSalePriceModifier, {}) \
    F(Fix32, PetrolSoldFactorMin, {}) \
    F(Fix32, PetrolSoldFactorMax, {}) \
    F(Fix32, PetrolSoldFactorAdd, {}) \
    F(Fix32, PetrolSalePriceMin, {}) \
    F(Fix32, PetrolSalePriceMax, {}) \
    F(Fix32, PetrolSalePriceAdd, {}) \
    F(Fix32, PetrolSalePriceModifier, {}) \
    F(Fix32, BonusMoney, {}) \
    F(Fix32, DowsersMin, {}) \
    F(Fix32, DowsersMax, {}) \
    F(Fix32, MolesMin, {}) \
    F(Fix32, MolesMax, {}) \
    F(Fix32, ScannerSpendingsMin, {}) \
    F(Fix32, ScannerSpendingsMax, {}) \
    F(Fix32, RigsMin, {}) \
    F(Fix32, RigsMax, {}) \
    F(Fix32, RigDrillChance, {}) \
    F(Fix32, RigSpeed1Chance, {}) \
    F(Fix32, RigSpeed2Chance, {}) \
    F(Fix32, SilosMin, {}) \
    F(Fix32, SilosMax, {}) \
    F(Fix32, RefineriesMin, {}) \
    F(Fix32, RefineriesMax, {}) \
    F(Fix32, WagonsMin, {}) \
    F(Fix32, WagonsMax, {}) \
    F(Fix32, PipesMin, {}) \
    F(Fix32, PipesMax, {}) \
    F(Fix32, PipesAdd, {}) \
    F(Fix32, PipesModifier, {}) \
    F(Fix32, UpgradedPipesMin, {}) \
    F(Fix32, UpgradedPipesMax, {}) \
    F(Fix32, UpgradedPipesAdd, {}) \
    F(Fix32, UpgradedPipesModifier, {}) \
    F(Fix32, ElbowWrapTimes, {}) \
    F(Fix32, DeepModeCheckpointCostMin, {}) \
    F(Fix32, DeepModeCheckpointCostMax, {}) \
    F(Fix32, DeepModeBaseCheckpointPipeLengthMultiplierMin, {}) \
    F(Fix32, DeepModeBaseCheckpointPipeLengthMultiplierMax, {}) \
    F(Fix32, DeepModeBaseCheckpointElbowDistanceMin, {}) \
    F(Fix32, DeepModeBaseCheckpointElbowDistanceMax, {}) \
    F(Fix32, DeepModeBaseCheckpointRockCoverageMin, {}) \
    F(Fix32, DeepModeBaseCheckpointRockCoverageMax, {}) \
    F(Fix32, DeepModeBaseCheckpointRockCoverageAdd, {})
// clang-format on

struct ProfitModifier {
    // The modifier multiplies earnings and spendings alike, so it scales their difference: with
    // 1.5, earnings of 10000 and spendings of 4000 count as 15000 and 6000, a profit of 9000
    // instead of 6000. Occasion counts from 1.
    GUSHMERE_MEMBERS((int32_t, Occasion), (Fix64, Modifier))
};

// The statistical model that replaces the simulation of rivals' levels: which shares of the ground's content they find,
// extract and sell, and what they buy. Upgrades edit a copy of it by field name.
struct LevelAIConfig {
    static constexpr const char* RecordName = "Gushmere.Campaign.LevelAIConfig";
    // In the formulas, an Add field is added to the drawn value and a Modifier field multiplies
    // the sum, so an OilSalePriceModifier of 0 removes all income from oil. The Factor fields are
    // shares, clamped to the range from 0 to 1 after the addition, except GasGrowthFactor and
    // GasSupplyPriceFactor. Dowsers, moles, rigs, silos and refineries are drawn as whole numbers,
    // wagons and pipes without rounding, and the ScannerSpendings fields are amounts of money, not
    // counts.
    GUSHMERE_FIELDS(GUSHMERE_LEVEL_AI_CONFIG_FIELDS)
    // Returns one factor for each year. A modifier applies until the next one begins, and the first one also applies to
    // all earlier years.
    std::vector<Fix64> GetOccasionProfitModifiers(int maxOccasions) const;
};

}  // namespace Gushmere::Campaign
