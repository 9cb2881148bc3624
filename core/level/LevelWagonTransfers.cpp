#include <algorithm>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

// Moves as much as the available amount, the free space and the wagon's rate per tick allow. A store that is above its
// capacity neither receives nor returns anything.
void Move(Fix64& from, Fix64& to, Fix32 capacity, Fix32 rate) {
    const Fix64 room = TMath::Max(Fix64(capacity) - to, Fix64::Zero());
    const Fix64 amount = std::min({from, room, Fix64(rate)});
    from -= amount;
    to += amount;
}

Fix32 Rate(const Level& level) { return WagonTransfer(level.Data(), level.Config()) * level.Config().TickDelay; }

}  // namespace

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
bool WagonIsFull(const LevelData& data, const LevelConfig& config, const Wagon& wagon) {
    return wagon.Supply.Oil >= WagonOilStorage(data, config) || wagon.Supply.Petrol >= WagonOilStorage(data, config);
}

void Level::LoadWagonFromRig(Wagon& wagon, Rig& rig) {
    Move(rig.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(*data, config), Rate(*this));
}

void Level::EmptyWagonIntoSilo(Wagon& wagon, Silo& silo) {
    Move(wagon.Supply.Oil, silo.Supply.Oil, silo.OilStorage(), Rate(*this));
}

void Level::EmptyWagonIntoSuperSilo(Wagon& wagon, SuperSilo& silo) {
    Move(wagon.Supply.Oil, silo.Supply.Oil, config.SuperSiloOilStorage, Rate(*this));
}

void Level::EmptyWagonIntoRefineryPetrol(Wagon& wagon, Refinery& refinery) {
    Move(wagon.Supply.Petrol, refinery.PetrolSupply, config.RefineryPetrolStorage, Rate(*this));
}

void Level::EmptyWagonIntoRefineryOil(Wagon& wagon, Refinery& refinery) {
    Move(wagon.Supply.Oil, refinery.OilSupply, config.RefineryOilStorage, Rate(*this));
}

void Level::FillWagonFromSilo(Wagon& wagon, Silo& silo) {
    Move(silo.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(*data, config), Rate(*this));
}

void Level::FillWagonFromSuperSilo(Wagon& wagon, SuperSilo& silo) {
    Move(silo.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(*data, config), Rate(*this));
}

void Level::FillWagonFromRefineryPetrol(Wagon& wagon, Refinery& refinery) {
    Move(refinery.PetrolSupply, wagon.Supply.Petrol, WagonOilStorage(*data, config), Rate(*this));
}

void Level::FillWagonFromRefineryOil(Wagon& wagon, Refinery& refinery) {
    Move(refinery.OilSupply, wagon.Supply.Oil, WagonOilStorage(*data, config), Rate(*this));
}

// Unloads everything, even products that the buyer doesn't currently buy.
void Level::EmptyWagonIntoCompany(Wagon& wagon, Company& company) {
    const Fix64 rate(Rate(*this));
    const Fix64 oil = TMath::Min(wagon.Supply.Oil, rate);
    const Fix64 petrol = TMath::Min(wagon.Supply.Petrol, rate);
    wagon.Supply.Oil -= oil;
    wagon.Supply.Petrol -= petrol;
    company.Supply.Oil += oil;
    company.Supply.Petrol += petrol;
}

}  // namespace Gushmere
