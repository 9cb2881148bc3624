/*
 * Holds the state of rigs, silos, super silos and refineries, along with the events that report
 * changes to them. Rigs, silos and refineries keep a pointer to their level, through which they
 * look up settings and, for rigs and refineries, the elbow they are joined to. Elbows are referred
 * to by index into the level's list. Stored flags and calculated answers are separate: asking a
 * question never updates a flag.
 */
#pragma once
#include <array>
#include <vector>

#include "base/Event.hpp"
#include "core/level/Container.hpp"
#include "core/level/EventArgs.hpp"

// Buildings on the surface. Their events are raised by the level.
namespace Gushmere {

// ElbowIndex starts at -1, which names no elbow, so it must be set before Elbow() is called.
struct Rig {
    GUSHMERE_MEMBERS((Fix32, Position), (Container, LastElbowTransfer), (Container, Supply),
                     (Container, PreviousSupply), (Container, PreviousSupply2), (Fix32, OverflowTimer),
                     (int, ElbowIndex, -1), (Fix64, TotalSpillage))
    Fix64 wagonPriority;
    int index;
    std::vector<int> connectedPipes;

    Base::Event<Level, EventArgs::RigPurchaseEventArgs> RigBoughtSpeedUpgrade;
    Base::Event<Level, EventArgs::RigPurchaseEventArgs> RigBoughtDrillUpgrade;
    Base::Event<Level, EventArgs::RigEventArgs> RigOverflowTimerStarted;
    Base::Event<Level, EventArgs::RigEventArgs> RigOverflowTimerStopped;
    Base::Event<Level, EventArgs::RigEventArgs> RigOverflowTimerBreached;
    Base::Event<Level, EventArgs::RigOilSpillageEventArgs> RigSpilledOil;
    Base::Event<Level, EventArgs::RigGasSpillageEventArgs> RigSpilledGas;
    Base::Event<Level, EventArgs::RigWaterSpillageEventArgs> RigSpilledWater;
    Base::Event<Level, EventArgs::PipeProgressedEventArgs> ChildPipeProgressed;

    // Here i is the position along the surface and index the rig's number. The level is kept by
    // address, so it must outlive the rig and stay where it is in memory.
    Rig(Gushmere::Level& level, Fix32 i, int index) : Position(i), index(index), level(&level) {}

    Fix32 OilCapacity() const;
    Fix32 OilFillFactor() const;
    // The type is written with its namespace because this method has the same name and hides it
    // inside the struct.
    Gushmere::Elbow& Elbow() const;

    GUSHMERE_SHOW_ANSWERS(OilCapacity, OilFillFactor)
    GUSHMERE_SHOW_HIDDEN(wagonPriority, connectedPipes)

private:
    Gushmere::Level* level;
};

// Merging and converting are recorded as flags on the silo, so code that goes through silos must
// check both before treating one as an ordinary silo.
struct Silo {
    GUSHMERE_MEMBERS((Fix32, Position), (Container, Supply), (int, Tier),
                     (bool, Merged),     // merged into a super silo, but still occupies its place
                     (bool, Converted))  // converted into a refinery
    Fix32 predictedFreeFraction;
    int index;

    Base::Event<Level, EventArgs::SiloEventArgs> SiloUpgraded;
    Base::Event<Level, EventArgs::SiloEventArgs> SiloConverted;
    Base::Event<Level, EventArgs::SiloEventArgs> SiloMerged;

    Silo(Gushmere::Level& level, Fix32 i, int index) : Position(i), index(index), level(&level) {}

    // Depends on Tier, so the same supply gives a lower fill fraction when a higher tier stores
    // more: 30 units fill a quarter of 120 but only an eighth of 240.
    Fix32 OilStorage() const;
    Fix32 OilFillFraction() const;

    GUSHMERE_SHOW_ANSWERS(OilStorage, OilFillFraction)
    GUSHMERE_SHOW_HIDDEN(predictedFreeFraction)

private:
    Gushmere::Level* level;
};

// Unlike a silo, it has no pointer to the level, because nothing in it looks up a setting.
struct SuperSilo {
    GUSHMERE_MEMBERS((Fix32, Position), (Container, Supply))
    Fix32 predictedFreeFraction;
    int index;

    SuperSilo(Fix32 i, int index) : Position(i), index(index) {}
    GUSHMERE_SHOW_HIDDEN(predictedFreeFraction)
};

// The Is flags hold recorded activity, while the Can methods judge the current supplies and
// switches. The two can differ until the flags are brought up to date, so choose deliberately
// which one to ask.
struct Refinery {
    GUSHMERE_MEMBERS((Fix32, Position), (Fix64, OilSupply), (Fix64, PetrolSupply), (Fix64, WaterSupply),
                     (Fix32, OverheatTimer), (bool, IsProducingPetrol), (bool, IsBurningOil), (bool, IsOverheating),
                     (bool, IsLeakingOil), (bool, IsLeakingPetrol), (bool, IsLeakingWater), (bool, IsEvaporatingWater),
                     (int, ElbowIndex1), (bool, Enabled), (bool, Boosted), (bool, HasExploded), (int, Tier))
    int Index;
    Fix32 predictedFreePetrolFraction;
    Fix32 predictedFreeOilFraction;
    Fix32 predictedFreeWaterFraction;

    using RefineryEvent = Base::Event<Level, EventArgs::RefineryEventArgs>;
    RefineryEvent PetrolProductionStarted;
    RefineryEvent PetrolProductionStopped;
    RefineryEvent OilBurningStarted;
    RefineryEvent OilBurningStopped;
    RefineryEvent OverheatingStarted;
    RefineryEvent OverheatingStopped;
    // One pair of events covers oil, petrol and water leaks, although each has its own flag.
    // IsLeaking() combines the three.
    RefineryEvent LeakingStarted;
    RefineryEvent LeakingStopped;
    RefineryEvent Exploded;
    RefineryEvent Repaired;
    RefineryEvent WaterEvaporatingStarted;
    RefineryEvent WaterEvaporatingStopped;
    RefineryEvent EnabledStateChanged;
    RefineryEvent BoostedStateChanged;
    RefineryEvent Upgraded;

    Refinery(Gushmere::Level& level, Fix32 position, int index) : Position(position), Index(index), level(&level) {}

    // Gives write access to the elbow even from a const refinery, because the elbow belongs to the
    // level.
    Elbow& Elbow1() const;
    // Returns a list so that callers can loop over elbows. The pointer leads into the level's own
    // list and shouldn't be kept while that list changes.
    std::array<Elbow*, 1> GetElbows() const { return {&Elbow1()}; }

    bool HasRequiredOilSupply() const;
    bool HasRequiredPetrolSupply() const;
    bool HasRequiredWaterSupply() const;
    bool HasFreePetrolStorage() const;
    bool CanProducePetrol() const;
    bool CanBurnOil() const;
    bool CanOverheat() const;
    bool CanLeakOil() const;
    bool CanLeakPetrol() const;
    bool CanLeakWater() const;
    bool CanEvaporateWater() const;
    // The values are given by position and so depend on the order of Container's fields. Water is
    // left out.
    Container Products() const { return {OilSupply, {}, {}, PetrolSupply}; }  // the sellable part of the supplies
    // Reads the recorded flags, not the CanLeak methods, so a leak that has become possible
    // doesn't count until its flag is set.
    bool IsLeaking() const { return IsLeakingOil || IsLeakingPetrol || IsLeakingWater; }

    Fix32 ExplodedProductionMultiplier() const;
    Fix32 BoostedProductionMultiplier() const;
    // The product of the speed setting and the two multipliers above, which are one for a refinery
    // that is intact and not boosted.
    Fix32 ProductionMultiplier() const;

    GUSHMERE_SHOW_ANSWERS(HasRequiredOilSupply, HasRequiredPetrolSupply, HasRequiredWaterSupply, HasFreePetrolStorage,
                          CanProducePetrol, CanBurnOil, CanOverheat, CanLeakOil, CanLeakPetrol, CanLeakWater,
                          CanEvaporateWater, IsLeaking, ExplodedProductionMultiplier, BoostedProductionMultiplier,
                          ProductionMultiplier)
    GUSHMERE_SHOW_HIDDEN(predictedFreePetrolFraction, predictedFreeOilFraction, predictedFreeWaterFraction)

private:
    Gushmere::Level* level;
};

}  // namespace Gushmere
