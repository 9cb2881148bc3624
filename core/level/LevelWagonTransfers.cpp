#include <algorithm>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

// Moves what there is, what fits and what the wagon handles in a tick, whichever is least. An overfull store takes
// nothing and gives nothing back.
void Move(Fix64& from, Fix64& to, Fix32 capacity, Fix32 rate) {
    const Fix64 room = TMath::Max(Fix64(capacity) - to, Fix64::Zero());
    const Fix64 amount = std::min({from, room, Fix64(rate)});
    from -= amount;
    to += amount;
}

Fix32 Rate(const Level& level) { return level.WagonTransfer() * level.Config().TickDelay; }

}  // namespace

Fix32 Level::WagonOilFreeSpace(const Wagon& wagon) const { return WagonOilStorage() - Fix32(wagon.Supply.Oil); }
Fix32 Level::WagonPetrolFreeSpace(const Wagon& wagon) const { return WagonOilStorage() - Fix32(wagon.Supply.Petrol); }
Fix32 Level::WagonOilFilledFactor(const Wagon& wagon) const { return Fix32(wagon.Supply.Oil) / WagonOilStorage(); }
Fix32 Level::WagonPetrolFilledFactor(const Wagon& wagon) const {
    return Fix32(wagon.Supply.Petrol) / WagonOilStorage();
}
Fix32 Level::WagonOilFreeFactor(const Wagon& wagon) const { return 1 - WagonOilFilledFactor(wagon); }
Fix32 Level::WagonPetrolFreeFactor(const Wagon& wagon) const { return 1 - WagonPetrolFilledFactor(wagon); }
bool Level::WagonIsFull(const Wagon& wagon) const {
    return wagon.Supply.Oil >= WagonOilStorage() || wagon.Supply.Petrol >= WagonOilStorage();
}

void Level::LoadWagonFromRig(Wagon& wagon, Rig& rig) {
    Move(rig.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(), Rate(*this));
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
    Move(silo.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(), Rate(*this));
}

void Level::FillWagonFromSuperSilo(Wagon& wagon, SuperSilo& silo) {
    Move(silo.Supply.Oil, wagon.Supply.Oil, WagonOilStorage(), Rate(*this));
}

void Level::FillWagonFromRefineryPetrol(Wagon& wagon, Refinery& refinery) {
    Move(refinery.PetrolSupply, wagon.Supply.Petrol, WagonOilStorage(), Rate(*this));
}

void Level::FillWagonFromRefineryOil(Wagon& wagon, Refinery& refinery) {
    Move(refinery.OilSupply, wagon.Supply.Oil, WagonOilStorage(), Rate(*this));
}

// Unloads everything at once, whatever the buyer takes.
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
