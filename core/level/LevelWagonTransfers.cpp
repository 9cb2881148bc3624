/*
 * Moves oil and petrol between wagons and the places that fill or empty them. The load, fill and
 * empty methods of Level choose the source, the target and its capacity. Apart from unloading into
 * a company, they leave the transfer to one helper, which adds to one store exactly what it takes
 * from the other. A call covers a single tick, so a large transfer needs repeated calls.
 */
#include <algorithm>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

// Scales the wagon's transfer by the tick length, so that the speed over time doesn't depend on
// how long a tick is.
Fix32 Rate(const Level& level) { return WagonTransfer(level.Data(), level.Config()) * level.Config().TickDelay; }

// Moves as much as the available amount, the free space and the wagon's rate per tick allow. A store that is above its
// capacity neither receives nor returns anything.
void Move(const Level& level, Fix64& from, Fix64& to, Fix32 capacity) {
    const Fix64 room = TMath::Max(Fix64(capacity) - to, Fix64::Zero());
    // With 30 available, 95 stored of a capacity of 100 and a rate of 8, the room is 5 and
    // therefore 5 is moved.
    const Fix64 amount = std::min({from, room, Fix64(Rate(level))});
    from -= amount;
    to += amount;
}

}  // namespace

// Negative if the load exceeds the capacity, because nothing is clamped here, unlike in Move.
Fix32 WagonOilFreeSpace(const LevelData& data, const LevelConfig& config, const Wagon& wagon) {
    return WagonOilStorage(data, config) - Fix32(wagon.Supply.Oil);
}
Fix32 WagonPetrolFreeSpace(const LevelData& data, const LevelConfig& config, const Wagon& wagon) {
    return WagonOilStorage(data, config) - Fix32(wagon.Supply.Petrol);
}
Fix32 WagonOilFilledFactor(const LevelData& data, const LevelConfig& config, const Wagon& wagon) {
    return Fix32(wagon.Supply.Oil) / WagonOilStorage(data, config);
}
Fix32 WagonPetrolFilledFactor(const LevelData& data, const LevelConfig& config, const Wagon& wagon) {
    return Fix32(wagon.Supply.Petrol) / WagonOilStorage(data, config);
}
Fix32 WagonOilFreeFactor(const LevelData& data, const LevelConfig& config, const Wagon& wagon) {
    return 1 - WagonOilFilledFactor(data, config, wagon);
}
Fix32 WagonPetrolFreeFactor(const LevelData& data, const LevelConfig& config, const Wagon& wagon) {
    return 1 - WagonPetrolFilledFactor(data, config, wagon);
}
// Oil and petrol each have the whole capacity to themselves and aren't added up. With a capacity
// of 100, a wagon with 60 of each isn't full, but one with 100 of either is.
bool WagonIsFull(const LevelData& data, const LevelConfig& config, const Wagon& wagon) {
    return wagon.Supply.Oil >= WagonOilStorage(data, config) || wagon.Supply.Petrol >= WagonOilStorage(data, config);
}

void Level::LoadWagonFromRig(Wagon& wagon, Rig& rig) {
    Move(*this, rig.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(*data, config));
}
void Level::FillWagonFromSilo(Wagon& wagon, Silo& silo) {
    Move(*this, silo.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(*data, config));
}
void Level::FillWagonFromSuperSilo(Wagon& wagon, SuperSilo& silo) {
    Move(*this, silo.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(*data, config));
}
void Level::FillWagonFromRefineryOil(Wagon& wagon, Refinery& refinery) {
    Move(*this, refinery.OilSupply, wagon.Supply.Oil, WagonOilStorage(*data, config));
}
void Level::FillWagonFromRefineryPetrol(Wagon& wagon, Refinery& refinery) {
    Move(*this, refinery.PetrolSupply, wagon.Supply.Petrol, WagonOilStorage(*data, config));
}
void Level::EmptyWagonIntoSilo(Wagon& wagon, Silo& silo) {
    Move(*this, wagon.Supply.Oil, silo.Supply.Oil, silo.OilStorage());
}
void Level::EmptyWagonIntoSuperSilo(Wagon& wagon, SuperSilo& silo) {
    Move(*this, wagon.Supply.Oil, silo.Supply.Oil, config.SuperSiloOilStorage);
}
void Level::EmptyWagonIntoRefineryOil(Wagon& wagon, Refinery& refinery) {
    Move(*this, wagon.Supply.Oil, refinery.OilSupply, config.RefineryOilStorage);
}
void Level::EmptyWagonIntoRefineryPetrol(Wagon& wagon, Refinery& refinery) {
    Move(*this, wagon.Supply.Petrol, refinery.PetrolSupply, config.RefineryPetrolStorage);
}

// Unloads everything, even products that the buyer doesn't currently buy.
void Level::EmptyWagonIntoCompany(Wagon& wagon, Company& company) {
    // The company's stock has no upper limit here. The rate applies to each product separately, so
    // at a rate of 8 a mixed load can shrink by 16 in one tick.
    const Fix64 rate(Rate(*this));
    const Fix64 oil = TMath::Min(wagon.Supply.Oil, rate);
    const Fix64 petrol = TMath::Min(wagon.Supply.Petrol, rate);
    wagon.Supply.Oil -= oil;
    wagon.Supply.Petrol -= petrol;
    company.Supply.Oil += oil;
    company.Supply.Petrol += petrol;
}

}  // namespace Gushmere
