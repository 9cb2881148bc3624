/*
 * Creates refineries, directly or from silos, handles the player's commands for them and simulates
 * them. Commands are checked first, then recorded, and only then change money or state, so the
 * replay contains no refused ones. In each tick, a refinery draws water from its joint, then
 * either makes petrol or may burn oil and evaporate water, then heats up or cools down, and
 * finally leaks. These steps work on the same supplies, so their order affects the result.
 */
#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

using RefineryEvent = Refinery::RefineryEvent;

void Raise(Level& level, Refinery& refinery, const RefineryEvent& event) {
    if (event) event.Raise(level, {refinery});
}

// Switches one of a refinery's states on or off. Raises the matching event only if the state has changed.
void Turn(Level& level, Refinery& refinery, bool& state, bool value, const RefineryEvent& started,
          const RefineryEvent& stopped) {
    if (state == value) return;
    // The state is stored before the event is raised, so handlers already see the new value.
    state = value;
    Raise(level, refinery, value ? started : stopped);
}

void TakeWater(const LevelConfig& config, Refinery& refinery, Elbow& elbow) {
    // Moves no more than the joint has or the refinery has room for. With a storage of 10, 8 in
    // the refinery and 5 in the joint, 2 are moved and 3 stay in the joint.
    const Fix64 amount = TMath::Min(elbow.Supply.Water, Fix64(config.RefineryWaterStorage) - refinery.WaterSupply);
    refinery.WaterSupply += amount;
    elbow.Supply.Water -= amount;
}

// Applies the speed multiplier, although productionMultiplier already contains it. This can't be corrected, because
// recorded levels depend on it.
Fix64 Speed(const LevelConfig& config, Fix64 amount, Fix32 productionMultiplier) {
    return amount * Fix64(productionMultiplier) * Fix64(config.RefinerySpeedMultiplier);
}

void ProducePetrol(const LevelConfig& config, Refinery& refinery) {
    const Fix64 production(config.RefineryPetrolProduction);
    const Fix64 free = Fix64(config.RefineryPetrolStorage) - refinery.PetrolSupply;
    // Scales oil, water and petrol by the same fraction, so their ratio holds when the petrol
    // store limits production. With a production of 10, a speed of 20 after the multipliers and
    // room for 5, the fraction is 0.5. A TickDelay of 0.1 then adds 0.5 petrol.
    const Fix64 fraction = TMath::Min(Speed(config, production, refinery.ProductionMultiplier()), free) / production;
    const Fix64 delay(config.TickDelay);
    refinery.OilSupply -= Fix64(config.RefineryOilConsumption) * fraction * delay;
    refinery.PetrolSupply += production * fraction * delay;
    refinery.WaterSupply -= Fix64(config.RefineryWaterConsumption) * fraction * delay;
}

void Lose(const LevelConfig& config, Fix64& supply, Fix32 rate, Fix32 productionMultiplier) {
    // The limit to the supply comes before the multipliers, so the result can be negative. A
    // supply of 2 with multipliers of 2 in total can lose 4, and RunRefinery then raises the -2 to
    // zero.
    supply -= Speed(config, TMath::Min(supply, Fix64(rate * config.TickDelay)), productionMultiplier);
}

Fix64 Leak(const LevelConfig& config, Fix64& supply, Fix32 rate) {
    // Unlike Lose, this applies no multipliers, so the supply can't fall below zero here.
    const Fix64 amount = TMath::Min(supply, Fix64(rate * config.TickDelay));
    supply -= amount;
    return amount;
}

}  // namespace

// Returns whether a silo can become a refinery. It mustn't hold more than a refinery can store, and no neighbour may be
// too close.
bool CanConvertSiloToRefinery(const LevelData& data, const LevelConfig& config, const Silo& silo) {
    return !silo.Merged && !silo.Converted && silo.Supply.Oil <= config.RefineryOilStorage &&
           BuildingFits(data, config, silo.Position, config.RefineryHalfWidth, &silo);
}

bool Level::ConvertSiloToRefinery(Silo& silo) {
    if (!IsRefineryUnlocked(config) || !AcceptsCommand(CommandIDs::SILOTOREFINERY) ||
        !CanAffordSiloToRefineryConversion(*data, config) || !CanConvertSiloToRefinery(*data, config, silo)) {
        if (SiloConversionFailed) SiloConversionFailed.Raise(*this, {silo});
        return false;
    }
    StoreReplay(CommandIDs::SILOTOREFINERY, silo.index);
    Pay(Fix64(config.SiloConversionPrice));
    AddExpense(&LevelStats::SpentOnRefineryConversion, Fix64(config.RefineryPrice));
    // Marked before CreateRefinery checks the space again, since that second check isn't told to
    // ignore this silo.
    silo.Converted = true;
    CreateRefinery(silo.Position)->OilSupply = silo.Supply.Oil;
    // Without this rule, the silo keeps its amount although the refinery has received the same
    // amount.
    if (AppliesRule(RuleChange::RefineriesHoldStock)) silo.Supply = Container::Empty();
    if (silo.SiloConverted) silo.SiloConverted.Raise(*this, {silo});
    return true;
}

Refinery* Level::CreateRefinery(Fix32 i) {
    if (!RefineryFits(*data, config, i)) return nullptr;
    // The count before adding is the new refinery's index. The refinery and its joint refer to
    // each other by index, and both links are set before RefineryCreated is raised.
    const int index = data->Refineries.Count();
    Refinery& refinery = data->Refineries.Add(*this, i, index);
    Elbow& elbow = CreateElbow({i + config.RefineryElbowOffset, Fix32::Zero()});
    elbow.RefineryIndex = index;
    refinery.ElbowIndex1 = elbow.index;
    elbow.Finish();
    if (RefineryCreated) RefineryCreated.Raise(*this, {refinery});
    return &refinery;
}

// Doesn't record anything, so the simulation can call it too. ToggleRefineryEnabled records the
// player's command.
void Level::SetRefineryEnabledState(Refinery& refinery, bool state) {
    if (refinery.Enabled == state) return;
    refinery.Enabled = state;
    Raise(*this, refinery, refinery.EnabledStateChanged);
}

void Level::ToggleRefineryEnabled(Refinery& refinery) {
    if (!AcceptsCommand(CommandIDs::REFINERYACTIVETOGGLE)) return;
    // The command holds no target state, so a replay gives the same result only if the refinery is
    // in the same state at that tick.
    StoreReplay(CommandIDs::REFINERYACTIVETOGGLE, refinery.Index);
    SetRefineryEnabledState(refinery, !refinery.Enabled);
}

void Level::SetRefineryBoosted(Refinery& refinery, bool value) {
    if (refinery.HasExploded || refinery.Boosted == value || !AcceptsCommand(CommandIDs::REFINERYSETBOOSTED)) return;
    StoreReplay(CommandIDs::REFINERYSETBOOSTED, refinery.Index, {Fix32(value ? 1 : 0)});
    refinery.Boosted = value;
    Raise(*this, refinery, refinery.BoostedStateChanged);
}

// Repairs a refinery that has exploded. It stays switched off until the player starts it.
bool Level::RepairRefinery(Refinery& refinery) {
    if (!refinery.HasExploded || !config.RefineryRepairable || data->Money < config.RefineryRepairCost) return false;
    if (!AcceptsCommand(CommandIDs::REFINERYREPAIR)) return false;
    StoreReplay(CommandIDs::REFINERYREPAIR, refinery.Index);
    Pay(Fix64(config.RefineryRepairCost));
    refinery.HasExploded = false;
    Raise(*this, refinery, refinery.Repaired);
    return true;
}

void Level::DoRefineryTick() {
    for (Refinery& refinery : data->Refineries) {
        // Water is taken first, so that production can use it in the same tick.
        TakeWater(config, refinery, refinery.Elbow1());
        RunRefinery(refinery);
        HeatRefinery(refinery);
        LeakFromRefinery(refinery);
    }
}

void Level::RunRefinery(Refinery& r) {
    // Production excludes burning, evaporating and overheating. Without production, burning and
    // evaporating are decided separately, so both can happen in one tick.
    const auto burn = [&](bool on) { Turn(*this, r, r.IsBurningOil, on, r.OilBurningStarted, r.OilBurningStopped); };
    const auto evaporate = [&](bool on) {
        Turn(*this, r, r.IsEvaporatingWater, on, r.WaterEvaporatingStarted, r.WaterEvaporatingStopped);
    };
    const bool produces = r.CanProducePetrol();
    Turn(*this, r, r.IsProducingPetrol, produces, r.PetrolProductionStarted, r.PetrolProductionStopped);
    if (produces) {
        ProducePetrol(config, r);
        burn(false);
        Turn(*this, r, r.IsOverheating, false, r.OverheatingStarted, r.OverheatingStopped);
        evaporate(false);
    } else {
        const bool burns = r.CanBurnOil();
        burn(burns);
        if (burns) Lose(config, r.OilSupply, config.RefineryOilBurnRate, r.ProductionMultiplier());
        const bool evaporates = r.CanEvaporateWater();
        evaporate(evaporates);
        if (evaporates) Lose(config, r.WaterSupply, config.RefineryWaterEvaporationRate, r.ProductionMultiplier());
    }
    // The production multipliers can make a refinery consume more than it contains.
    r.OilSupply = TMath::Max(r.OilSupply, Fix64::Zero());
    r.WaterSupply = TMath::Max(r.WaterSupply, Fix64::Zero());
}

void Level::HeatRefinery(Refinery& r) {
    const bool heats = r.CanOverheat();
    Turn(*this, r, r.IsOverheating, heats, r.OverheatingStarted, r.OverheatingStopped);
    if (!heats) {
        // Cools as fast as it heats, so short pauses don't erase the accumulated heat. After 6
        // units of heating, 2 units of cooling leave 4.
        r.OverheatTimer = TMath::Max(r.OverheatTimer - config.TickDelay, Fix32::Zero());
        return;
    }
    r.OverheatTimer += config.TickDelay;
    // Reaching the limit exactly isn't enough. With a limit of 10 and a TickDelay of 0.5, the
    // refinery explodes in the 21st tick of heating, not in the 20th.
    if (r.OverheatTimer <= config.RefineryOverheatTimer) return;
    r.HasExploded = true;
    r.OverheatTimer = Fix32::Zero();
    if (config.RefineryExplodedProductionMultiplier == 0) SetRefineryEnabledState(r, false);
    Raise(*this, r, r.Exploded);
    Turn(*this, r, r.IsOverheating, false, r.OverheatingStarted, r.OverheatingStopped);
    if (r.Boosted) {
        // Set directly, because SetRefineryBoosted refuses exploded refineries and would record a
        // player command.
        r.Boosted = false;
        Raise(*this, r, r.BoostedStateChanged);
    }
    r.Enabled = false;
    Raise(*this, r, r.EnabledStateChanged);  // intentionally raised even if the state is unchanged
}

void Level::LeakFromRefinery(Refinery& r) {
    const bool oil = r.CanLeakOil();
    // All three fluids share the LeakingStarted and LeakingStopped events. If oil and water start
    // to leak in the same tick, LeakingStarted is raised twice, so handlers need the flags to tell
    // the fluids apart.
    Turn(*this, r, r.IsLeakingOil, oil, r.LeakingStarted, r.LeakingStopped);
    if (oil) {
        const Fix64 amount = Leak(config, r.OilSupply, config.RefineryOilLeakRate);
        // Only oil counts as spillage, and only before the last day has passed. The oil is lost in
        // either case.
        if (Stats && currentDay < totalDays) Stats->AddSpillage(amount, GetStatisticsDay());
    }
    const bool petrol = r.CanLeakPetrol();
    Turn(*this, r, r.IsLeakingPetrol, petrol, r.LeakingStarted, r.LeakingStopped);
    if (petrol) {
        Leak(config, r.PetrolSupply, config.RefineryPetrolLeakRate);
        // While petrol leaks, any excess over the storage is lost at once. With a storage of 100,
        // a supply of 120 that leaks 1 drops to 100, not 119.
        r.PetrolSupply = TMath::Min(r.PetrolSupply, Fix64(config.RefineryPetrolStorage));
    }
    const bool water = r.CanLeakWater();
    Turn(*this, r, r.IsLeakingWater, water, r.LeakingStarted, r.LeakingStopped);
    if (water) Leak(config, r.WaterSupply, config.RefineryWaterLeakRate);
}

}  // namespace Gushmere
