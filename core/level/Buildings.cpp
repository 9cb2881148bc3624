/*
 * Works out fill levels, refinery conditions and production multipliers from a building's supplies
 * and the level's settings. Results are calculated on each call and change nothing. The refinery's
 * Can methods combine its Has checks with its switches.
 */
#include "core/level/Buildings.hpp"

#include "core/level/Level.hpp"

namespace Gushmere {

Fix32 Rig::OilCapacity() const { return level->Config().RigOilCapacity; }
Fix32 Rig::OilFillFactor() const { return Fix32(Supply.Oil) / OilCapacity(); }
Elbow& Rig::Elbow() const { return level->Data().Elbows[ElbowIndex]; }

Fix32 Silo::OilStorage() const { return level->Config().SiloOilStorage.AtOrLast(Tier); }
Fix32 Silo::OilFillFraction() const { return Fix32(Supply.Oil) / OilStorage(); }

Elbow& Refinery::Elbow1() const { return level->Data().Elbows[ElbowIndex1]; }

// Compares with the amount used in one tick. The comparison is strict, so exactly one tick's worth
// isn't enough.
bool Refinery::HasRequiredOilSupply() const {
    return OilSupply > Fix64(level->Config().RefineryOilConsumption * level->Config().TickDelay);
}
bool Refinery::HasRequiredPetrolSupply() const {
    return PetrolSupply > Fix64(level->Config().RefineryPetrolLeakRate * level->Config().TickDelay);
}
bool Refinery::HasRequiredWaterSupply() const { return WaterSupply > Fix64(level->Config().TickDelay); }
bool Refinery::HasFreePetrolStorage() const {
    // Storage counts as full slightly below its limit: with a limit of 10, a supply of 9.9995
    // leaves no free storage.
    return PetrolSupply < Fix64(level->Config().RefineryPetrolStorage - Fix32::Ratio1000(1));
}
bool Refinery::CanProducePetrol() const {
    return Enabled && !HasExploded && HasRequiredOilSupply() && HasRequiredWaterSupply() && HasFreePetrolStorage();
}
// Needs water to be missing, whereas production needs it to be present, so the two can't both
// hold.
bool Refinery::CanBurnOil() const { return Enabled && HasRequiredOilSupply() && !HasRequiredWaterSupply(); }
bool Refinery::CanOverheat() const { return Enabled && !HasExploded && !HasRequiredWaterSupply(); }
bool Refinery::CanLeakOil() const {
    // A leak rate of zero in the settings turns this leak off.
    return HasExploded && HasRequiredOilSupply() && level->Config().RefineryOilLeakRate > Fix32::Zero();
}
bool Refinery::CanLeakPetrol() const {
    return HasExploded && HasRequiredPetrolSupply() && level->Config().RefineryPetrolLeakRate > Fix32::Zero();
}
bool Refinery::CanLeakWater() const {
    return HasExploded && HasRequiredWaterSupply() && level->Config().RefineryWaterLeakRate > Fix32::Zero();
}
// Applies when water is there but oil or petrol storage holds up production, so it never holds
// together with CanProducePetrol.
bool Refinery::CanEvaporateWater() const {
    return Enabled && HasRequiredWaterSupply() && (!HasRequiredOilSupply() || !HasFreePetrolStorage());
}

Fix32 Refinery::ExplodedProductionMultiplier() const {
    return HasExploded ? level->Config().RefineryExplodedProductionMultiplier : Fix32::One();
}
Fix32 Refinery::BoostedProductionMultiplier() const {
    return Boosted ? level->Config().RefineryBoostProductionMultiplier : Fix32::One();
}
Fix32 Refinery::ProductionMultiplier() const {
    // Factors that don't apply are one. With speed 1.5, an exploded factor of 0.5 and a boost of
    // 2, the result is 1.5.
    return level->Config().RefinerySpeedMultiplier * (ExplodedProductionMultiplier() * BoostedProductionMultiplier());
}

}  // namespace Gushmere
