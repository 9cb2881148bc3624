#include <array>

#include "tools/clips/Take.hpp"

namespace Clips {
namespace {

constexpr Fluid Oil = &Container::Oil, Gas = &Container::Gas, Water = &Container::Water;

LevelGenInput Land(const char* province, int oil, int gas = 0, int water = 0) {
    LevelGenInput land;
    land.StartingMoney = 30000;
    land.OilSupply = oil;
    land.GasSupply = gas;
    land.WaterSupply = water;
    land.Province = province;
    return land;
}
LevelGenInput MakeLandWith(int32_t LevelGenInput::*what, int amount, const char* province) {
    LevelGenInput land = Land(province, 5000);
    land.*what = amount;
    return land;
}
LevelGenInput HotLand(int oil, int gas) {
    LevelGenInput land = Land("volcano", oil, gas);
    land.LavaAmount = 4;
    return land;
}
LevelGenInput MakeLandWithFind(const char* artefact) {  // an empty name stands for a diamond
    LevelGenInput land = Land(*artefact ? "volcano" : "fertile", 2000);
    land.HasDiamond = !*artefact;
    land.Artifact = artefact;
    return land;
}
// --- Exploration

bool Dowser(Take& take) {
    take.Begin();
    take.Wait(0.3);
    const Well* well = take.FindWell(Oil, {-120, 120, 60, 100}, 28);
    if (!well) return false;
    Gushmere::Dowser* dowser = take.TheLevel.BuyDowser(take.Round(well->Position.I - 110));
    if (!dowser || dowser->TargetWell() != well || !take.Await(7, [&] { return dowser->Done; })) return false;
    take.Look(well->Position.I - 30, 45, 260);
    take.Wait(0.8);
    Rig* rig = take.PlaceRig(dowser->Position);
    if (!rig || !take.DrillAndWait(rig->Elbow(), well->Position)) return false;
    take.Wait(3);
    return true;
}

// Drills into the well that the mole has found, to show what moles are for.
bool MoleFinds(Take& take, Fluid fluid) {
    const Well* well = take.FindWell(fluid, {-160, 160, 60, 90}, 20);
    if (!well) return false;
    take.Look(well->Position.I, 52, 230);
    take.Begin();
    take.Wait(0.3);
    const int aside = 30 + take.Try % 40;
    const GamePosition start{Fix32(take.Try % 2 ? aside : -aside), Fix32(take.Try % 40 - 20)};
    Mole* mole = take.TheLevel.BuyMole(take.Round(well->Position + start));
    if (!mole || !take.Await(9, [&] { return take.CountOpenPanels(*well) > 0; })) return false;
    take.Wait(0.7);
    Rig* rig = take.PlaceRig(well->Position.I + 15);
    if (!rig || !take.DrillAndWait(rig->Elbow(), well->Position)) return false;
    take.Wait(2);
    return true;
}
bool MoleOil(Take& take) { return MoleFinds(take, Oil); }
bool MoleGas(Take& take) { return MoleFinds(take, Gas); }
bool MoleWater(Take& take) { return MoleFinds(take, Water); }

bool Fetch(Take& take, GamePosition at, const std::function<bool()>& isFetched) {
    if (Fix32::Abs(at.I) > 250 || at.J < 50 || at.J > 100) return false;
    take.Look(at.I, 50, 220);
    take.Begin();
    take.Wait(0.5);
    if (!take.TheLevel.BuyMole(take.Round(at)) || !take.Await(8, isFetched)) return false;
    take.Wait(2.5);
    return true;
}
bool MoleDiamond(Take& take) {
    const Diamond& diamond = take.Data.Diamonds[0];
    return Fetch(take, diamond.Position, [&] { return diamond.PickedUp; });
}
bool MoleArtefact(Take& take) {
    const LevelArtifact& artefact = take.Data.Artifacts[0];
    return Fetch(take, artefact.Position, [&] { return artefact.PickedUp; });
}
bool DeepGem(Take& take) {
    if (take.Data.DeepModeGems.Empty()) return false;
    const DeepModeGem& gem = take.Data.DeepModeGems[0];
    return Fetch(take, gem.Position, [&] { return gem.PickedUp; });
}

bool Scanner(Take& take) {
    const Well* well = take.FindWell(Oil, {-200, 200, 70, 110}, 25);
    if (!well) return false;
    take.Look(well->Position.I - 10, 65, 300);
    take.Begin();
    take.Wait(0.3);
    const GamePosition at = take.Round(well->Position - GamePosition(15, 10));
    take.TheLevel.CreateScannerGhost(at);
    take.Wait(2);
    if (!take.TheLevel.BuyScanner(at, Fix32(100))) return false;
    take.Wait(12);
    return !take.Data.Ground.FogAt(well->Position);
}

// Records the clip about the wide view, an upgrade that uncovers a well beside the pipe.
bool WideView(Take& take) {
    const Well* well = take.FindWell(Oil, {-200, 200, 70, 95}, 28);
    if (!well) return false;
    Rig* rig = take.PlaceRig(well->Position.I + 62);
    if (!rig) return false;
    take.Look(well->Position.I + 30, 50, 260);
    take.Begin();
    take.Wait(0.3);
    Elbow* bottom = take.DrillAndWait(rig->Elbow(), {rig->Position, well->Position.J});
    if (!bottom || take.CountOpenPanels(*well) < 8) return false;
    take.Wait(1);
    if (!take.DrillAndWait(*bottom, well->Position)) return false;
    take.Wait(3);
    return true;
}

// --- Pipes and obstacles

bool Valve(Take& take) {
    const Well* well = take.FindWell(Oil, {-150, 150, 60, 100}, 25);
    if (!well) return false;
    Rig* rig = take.PlaceRig(well->Position.I + 30);
    if (!rig) return false;
    Elbow* middle = take.DrillAndWait(rig->Elbow(), {rig->Position, Fix32(35)});
    if (!middle || !take.DrillAndWait(*middle, well->Position)) return false;
    take.Look(well->Position.I + 10, 45, 210);
    take.Wait(3);
    take.Begin();
    take.Wait(1.2);
    take.TheLevel.ToggleElbow(*middle);
    take.Wait(6);
    take.TheLevel.ToggleElbow(*middle);
    take.Wait(6);
    return true;
}

// Shows that a pipe through a well extracts nothing, but a joint inside the well does.
bool Joint(Take& take) {
    const Well* well = take.FindWell(Oil, {-150, 150, 55, 75}, 28);
    if (!well) return false;
    Rig* rig = take.PlaceRig(well->Position.I - 40);
    if (!rig) return false;
    take.Look(well->Position.I, 50, 230);
    take.Begin();
    take.Wait(0.3);
    const GamePosition beyond{well->Position.I + 55, well->Position.J + 22};
    if (!take.DrillAndWait(rig->Elbow(), beyond)) return false;
    take.Wait(2);
    if (!take.DrillAndWait(rig->Elbow(), well->Position + GamePosition(-6, 8))) return false;
    take.Wait(4);
    return rig->Supply.Oil > 0;
}

Rig* PlaceAbove(Take& take, const Well*& well) {
    well = take.FindWell(Oil, {-200, 200, 95, 135}, 22);
    if (!well || take.IsBlocked(well->Position, well->Position)) return nullptr;
    if (!take.IsBlocked({well->Position.I, {}}, well->Position, 35, 75)) return nullptr;
    if (take.IsBlocked({well->Position.I, {}}, well->Position, 0, 30)) return nullptr;
    take.Look(well->Position.I, 70, 330);
    return take.PlaceRig(well->Position.I);
}

bool DrillAroundObstacle(Take& take) {
    const Well* well = nullptr;
    Rig* rig = PlaceAbove(take, well);
    if (!rig) return false;
    take.Begin();
    take.Wait(0.3);
    if (take.DrillAndWait(rig->Elbow(), well->Position)) return false;
    take.Wait(1.5);
    if (!take.DrillAround(rig->Elbow(), well->Position)) return false;
    take.Wait(2);
    return true;
}

// Shows how a mole marks lava before the player drills near it.
bool MoleLava(Take& take) {
    const Well* well = nullptr;
    Rig* rig = PlaceAbove(take, well);
    if (!rig) return false;
    take.Begin();
    take.Wait(0.3);
    if (!take.TheLevel.BuyMole(take.Round({rig->Position + 40, Fix32(25)}))) return false;
    const auto isMarked = [&] {
        for (const Triangle& part : take.Data.LavaWells[0].Lavas) {
            if (!take.Data.Ground.FogAt(part.GetMeanPosition())) return true;
        }
        return false;
    };
    if (!take.Await(8, isMarked)) return false;
    take.Wait(1);
    if (!take.DrillAround(rig->Elbow(), well->Position)) return false;
    take.Wait(2);
    return true;
}

bool GoThrough(Take& take) {
    const Well* well = nullptr;
    Rig* rig = PlaceAbove(take, well);
    if (!rig) return false;
    take.Begin();
    take.Wait(0.3);
    if (take.DrillAndWait(rig->Elbow(), well->Position)) return false;
    take.Wait(1.5);
    if (!take.TheLevel.UpgradeRigDrill(*rig)) return false;
    take.Wait(0.7);
    if (!take.DrillAndWait(take.Data.Elbows[take.Data.Elbows.Count() - 1], well->Position)) return false;
    take.Wait(2);
    return true;
}

bool Dynamite(Take& take) {
    const Well* well = nullptr;
    Rig* rig = PlaceAbove(take, well);
    if (!rig || take.DrillAndWait(rig->Elbow(), well->Position)) return false;
    Elbow& stopped = take.Data.Elbows[take.Data.Elbows.Count() - 1];
    take.Begin();
    take.Wait(0.3);
    Gushmere::Dynamite* charge = take.TheLevel.BuyDynamite(take.Round({stopped.Position.I, stopped.Position.J + 14}));
    if (!charge || !take.Await(12, [&] { return charge->DidExplosion; })) return false;
    take.Wait(1);
    if (!take.DrillAndWait(stopped, well->Position)) return false;
    take.Wait(2);
    return true;
}

// Shows two equal pipes, one of which is upgraded.
bool Race(Take& take) {
    Rig* slow = take.PlaceRig(Fix32(-40));
    Rig* fast = take.PlaceRig(Fix32(40));
    if (!slow || !fast) return false;
    take.Look({}, 55, 250);
    take.Begin();
    take.Wait(0.3);
    take.Drill(slow->Elbow(), {slow->Position, Fix32(125)});
    const Pipe* winner = take.Drill(fast->Elbow(), {fast->Position, Fix32(125)});
    take.Wait(1);
    while (take.TheLevel.UpgradeRigSpeed(*fast)) {
    }
    if (!winner || !take.Await(12, [&] { return winner->Done; })) return false;
    take.Wait(2);
    return true;
}

// --- On the surface

Rig* OpenWell(Take& take, const Well*& well) {
    well = take.FindWell(Oil, {-120, 120, 40, 75}, 28);
    Rig* rig = well ? take.PlaceRig(well->Position.I) : nullptr;
    return rig && take.DrillAndWait(rig->Elbow(), well->Position) ? rig : nullptr;
}

bool Spill(Take& take) {
    const Well* well = take.FindWell(Oil, {-150, 150, 60, 90}, 30);
    Rig* rig = well ? take.PlaceRig(well->Position.I) : nullptr;
    if (!rig) return false;
    Elbow* valve = take.DrillAndWait(rig->Elbow(), {rig->Position, Fix32(28)});
    if (!valve || !take.DrillAndWait(*valve, well->Position)) return false;
    if (!take.Await(40, [&] { return rig->OilFillFactor() > Fix32(0.8); })) return false;
    take.TheLevel.ToggleElbow(*valve);
    take.Wait(3);
    take.Look(rig->Position, 18, 200);
    take.Begin();
    take.Wait(0.5);
    take.TheLevel.ToggleElbow(*valve);
    if (!take.Await(12, [&] { return rig->TotalSpillage > 40; })) return false;
    take.PlaceWagons(rig->Position - 70, 2);
    take.Wait(5);
    return true;
}

bool Silo(Take& take) {
    const Well* well = nullptr;
    Rig* rig = OpenWell(take, well);
    if (!rig) return false;
    take.PlaceWagons(rig->Position - 30, 4);
    take.Wait(8);
    take.Look(rig->Position + 45, 8, 230);
    take.Begin();
    take.Wait(0.4);
    Gushmere::Silo* silo = take.TheLevel.BuySilo(take.Round(rig->Position + 85));
    if (!silo || !take.Await(14, [&] { return silo->Supply.Oil > 300; })) return false;
    take.Wait(2);
    return true;
}

bool SuperSilo(Take& take) {
    const Well* well = nullptr;
    Rig* rig = OpenWell(take, well);
    if (!rig) return false;
    Gushmere::Silo* left = take.TheLevel.BuySilo(take.Round(rig->Position + 80));
    Gushmere::Silo* right = take.TheLevel.BuySilo(take.Round(rig->Position + 182));
    if (!left || !right) return false;
    take.TheLevel.UpgradeSilo(*left);
    take.TheLevel.UpgradeSilo(*right);
    take.PlaceWagons(rig->Position, 6);
    take.Wait(25);
    take.Look(rig->Position + 110, 0, 300);
    take.Begin();
    take.Wait(1.2);
    if (!take.TheLevel.BuySuperSilo(*left, *right)) return false;
    take.Wait(13);
    return true;
}

bool Wagons(Take& take) {
    const Well* well = nullptr;
    Rig* rig = OpenWell(take, well);
    if (!rig) return false;
    take.PlaceWagons(rig->Position - 40, 2);
    take.TheLevel.BuySilo(take.Round(rig->Position + 85));
    take.Wait(10);
    take.Look(rig->Position + 20, 0, 150);
    take.Begin();
    take.Wait(1.2);
    if (!take.TheLevel.BuyWagonUpgrade()) return false;
    take.Wait(6);
    take.TheLevel.BuyWagonUpgrade();
    take.Wait(6);
    return true;
}

// --- Gas, heat, petrol

bool ConnectGas(Take& take, int buyer) {
    const int side = buyer ? 1 : -1;
    const Well* well = take.FindWell(Gas, buyer ? Take::Area{235, 310, 45, 65} : Take::Area{-310, -235, 45, 65}, 15);
    Rig* rig = well ? take.PlaceRig(well->Position.I - side * 20) : nullptr;
    if (!rig) return false;
    Elbow* source = take.DrillAndWait(rig->Elbow(), well->Position);
    if (!source) return false;
    const Company& company = take.Data.Companies[buyer];
    take.Look(Fix32(side * 300), -18, 330);  // shows everything up to the price sign on the buyer's roof
    take.Begin();
    take.Wait(0.4);
    const Fix32 price = company.OilPrice();
    if (!take.DrillAndWait(*source, take.Data.Elbows[company.elbowIndex].Position)) return false;
    take.Wait(9);
    return company.OilPrice() > price;
}
bool ConnectGasLeft(Take& take) { return ConnectGas(take, 0); }
bool ConnectGasRight(Take& take) { return ConnectGas(take, 1); }

bool Ring(Take& take) {
    const Well* well = take.FindWell(Gas, {-200, 200, 65, 85}, 15);
    if (!well) return false;
    const GamePosition middle = take.Round(well->Position);
    Rig* rig = take.PlaceRig(middle.I);
    if (!rig) return false;
    const int reach = Fix32::CeilToInt(well->Radius) + 12;
    Elbow* top = take.DrillAndWait(rig->Elbow(), middle + GamePosition(0, -reach));
    Elbow* right = top ? take.DrillAndWait(*top, middle + GamePosition(reach, 0)) : nullptr;
    Elbow* bottom = right ? take.DrillAndWait(*right, middle + GamePosition(0, reach)) : nullptr;
    Elbow* left = bottom ? take.DrillAndWait(*bottom, middle + GamePosition(-reach, 0)) : nullptr;
    if (!left) return false;
    take.Look(middle.I, 62, 230);
    const Fix64 gas = well->Supply.Gas;
    take.Begin();
    take.Wait(0.3);
    if (!take.DrillAndWait(*left, top->Position)) return false;
    for (Elbow* valve : {top, right, bottom, left}) {
        take.Wait(0.5);
        take.TheLevel.ToggleElbow(*valve);
    }
    take.Wait(9);
    return well->Supply.Gas > gas * Fix64(1.25);
}

// Builds a closed joint in a well, and a second pipe that conducts heat from lava.
bool ConnectHeat(Take& take, Fluid fluid) {
    const Well* well = take.FindWell(fluid, {-200, 200, 60, 110}, 15);
    if (!well) return false;
    const GamePosition middle = take.Round(well->Position);
    const GamePosition* lava = nullptr;
    std::vector<GamePosition> places;
    for (const LavaWell& pocket : take.Data.LavaWells) {
        for (const Triangle& part : pocket.Lavas) places.push_back(take.Round(part.GetMeanPosition()));
    }
    for (const GamePosition& place : places) {
        const Fix32 way = place.DistanceTo(middle);
        if (place.J < 105 && way > well->Radius + 30 && way < 110 && (!lava || way > lava->DistanceTo(middle)))
            lava = &place;
    }
    Rig* rig = lava ? take.PlaceRig(middle.I + (lava->I > middle.I ? -25 : 25)) : nullptr;
    // Drills to a joint that can be closed. Otherwise all gas would be gone before the clip begins.
    Elbow* valve = rig ? take.DrillAndWait(rig->Elbow(), {rig->Position, Fix32(28)}) : nullptr;
    if (!valve) return false;
    take.TheLevel.ToggleElbow(*valve);
    take.Wait(1);
    Elbow* joint = take.DrillAndWait(*valve, middle);
    if (!joint) return false;
    take.TheLevel.ToggleElbow(*joint);
    take.Wait(1);
    take.Look((middle.I + lava->I) / 2, 65, 250);
    const Fix64 gas = well->Supply.Gas;
    take.Begin();
    take.Wait(0.4);
    if (!take.DrillAndWait(*joint, *lava)) return false;
    take.Wait(12);
    return well->Supply.Gas > gas * Fix64(1.3) + 50;
}
bool HeatGas(Take& take) { return ConnectHeat(take, Gas); }
bool BoilOil(Take& take) { return ConnectHeat(take, Oil); }

Gushmere::Silo* FilledSilo(Take& take) {
    const Well* well = nullptr;
    Rig* rig = OpenWell(take, well);
    Gushmere::Silo* silo = rig ? take.TheLevel.BuySilo(take.Round(rig->Position + 90)) : nullptr;
    if (!silo) return nullptr;
    take.PlaceWagons(rig->Position, 5);
    return take.Await(60, [&] { return silo->Supply.Oil > 400; }) ? silo : nullptr;
}

// Builds a second rig on the refinery's other side. A pipe from this rig supplies the refinery with water.
bool ConnectWater(Take& take, const Refinery& refinery, const Well& water) {
    Rig* rig = take.PlaceRig(refinery.Position + 90);
    Elbow* source = rig ? take.DrillAndWait(rig->Elbow(), water.Position) : nullptr;
    return source && take.DrillAndWait(*source, refinery.Elbow1().Position);
}

bool Petrol(Take& take) {
    const Well* water = take.FindWell(Water, {0, 250, 40, 80}, 15);
    Gushmere::Silo* silo = water ? FilledSilo(take) : nullptr;
    if (!silo || Fix32::Abs(water->Position.I - silo->Position - 40) > 40) return false;
    take.Look(silo->Position + 20, 12, 260);
    take.Begin();
    take.Wait(0.5);
    if (!take.TheLevel.ConvertSiloToRefinery(*silo)) return false;
    Refinery& refinery = take.Data.Refineries[0];
    take.Wait(0.5);
    if (!ConnectWater(take, refinery, *water)) return false;
    if (!refinery.Enabled) take.TheLevel.ToggleRefineryEnabled(refinery);
    take.Wait(9);
    return refinery.PetrolSupply > 80;
}

bool ShowWaterShortage(Take& take) {
    Gushmere::Silo* silo = FilledSilo(take);
    if (!silo || !take.TheLevel.ConvertSiloToRefinery(*silo)) return false;
    Refinery& refinery = take.Data.Refineries[0];
    if (refinery.Enabled) take.TheLevel.ToggleRefineryEnabled(refinery);
    take.Wait(10);
    take.Look(silo->Position, 0, 200);
    take.Begin();
    take.Wait(0.5);
    take.TheLevel.ToggleRefineryEnabled(refinery);
    if (!take.Await(12, [&] { return refinery.HasExploded; })) return false;
    take.Wait(4);
    return true;
}

bool Boost(Take& take) {
    const Well* water = take.FindWell(Water, {0, 250, 40, 80}, 15);
    Gushmere::Silo* silo = water ? FilledSilo(take) : nullptr;
    if (!silo || Fix32::Abs(water->Position.I - silo->Position - 40) > 40) return false;
    if (!take.TheLevel.ConvertSiloToRefinery(*silo)) return false;
    Refinery& refinery = take.Data.Refineries[0];
    if (!ConnectWater(take, refinery, *water)) return false;
    if (!refinery.Enabled) take.TheLevel.ToggleRefineryEnabled(refinery);
    take.Wait(4);
    take.Look(silo->Position, 0, 200);
    take.Begin();
    take.Wait(1.5);
    take.TheLevel.SetRefineryBoosted(refinery, true);
    take.Wait(11);
    return refinery.IsProducingPetrol;
}

bool DeepWater(Take& take) {
    const Well* water = take.FindWell(Water, {-70, 70, 55, 80}, 14);
    if (!water) return false;
    Rig& rig = take.Data.Rigs[0];
    take.Look(water->Position.I / 2, 62, 300);
    take.Begin();
    take.Wait(0.3);
    Elbow* pool = take.DrillAndWait(rig.Elbow(), water->Position);
    if (!pool) return false;
    take.Wait(0.5);
    Pipe* pipe = take.Drill(*pool, {water->Position.I + 10, water->Position.J + 75});
    return pipe && take.Await(9, [&] { return pipe->Done; });
}

#define MOLE "\"MolePrice\": 90"
#define DEEP_VIEW "\"GroundVisibilityStartFactor\": 1, \"PipeDrillSpeed\": [30], \"PipeFogUncoverRange\": 60"
#define REFINERY "\"SiloConversionPrice\": 350, \"RefineryPrice\": 350"
#define SHALLOW "{\"RockMinDepth\": 45, \"HardRockMinDepth\": 45, \"LavaMinDepth\": 45}"

// clang-format off
const std::array Scripts{
    Script{"dowser", "He walks until his rods dip, and there a pipe finds oil.", "classic", "{}", "{}", Land("fertile", 6000), Dowser},
    Script{"mole", "A mole digs about and finds oil.", "classic", "{" MOLE "}", "{}", Land("fertile", 6000), MoleOil},
    Script{"mole_legs", "A mole with long legs is quicker.", "classic", "{" MOLE ", \"MoleSpeedMultiplier\": 1.6, \"MoleSearchRangeMultiplier\": 1.35}", "{}", Land("plains", 6000), MoleOil},
    Script{"mole_gas", "A mole finds gas.", "classic", "{" MOLE ", \"MoleGasRadiusSquared\": 10000}", "{}", Land("desert", 2000, 1500), MoleGas},
    Script{"mole_water", "A mole finds water.", "classic", "{" MOLE ", \"MoleWaterRadiusSquared\": 10000}", "{}", Land("valley", 2000, 0, 2500), MoleWater},
    Script{"mole_lava", "A mole marks lava, and the pipe goes round it.", "vantrel", "{" MOLE ", " DEEP_VIEW ", \"MoleLavaRadiusSquared\": 10000}", SHALLOW, MakeLandWith(&LevelGenInput::LavaAmount, 3, "island"), MoleLava},
    Script{"diamond", "A mole fetches a diamond.", "classic", "{" MOLE ", \"MolePickupDiamond\": 1, \"UncoverDiamondRadius\": 30}", "{}", MakeLandWithFind(""), MoleDiamond},
    Script{"artefact", "A mole fetches an old thing.", "vantrel", "{" MOLE ", \"MolePickupArtifact\": 1, \"UncoverArtifactRadius\": 30}", "{}", MakeLandWithFind("crown"), MoleArtefact},
    Script{"scanner", "A sound shows all in a circle.", "classic", "{\"ScannerBasePrice\": 60}", "{}", Land("plains", 6000), Scanner},
    Script{"wide_view", "A pipe shows what lies far beside it.", "classic", "{\"PipeFogUncoverRange\": 75}", "{}", Land("plains", 6000), WideView},
    Script{"valve", "A closed joint holds the oil back, an open one lets it go.", "classic", "{}", "{}", Land("fertile", 6000), Valve},
    Script{"joint", "A pipe through a well stays dry, one that ends in it drinks.", "classic", "{\"PipeDrillSpeed\": [20]}", "{}", Land("fertile", 6000), Joint},
    Script{"rock", "Rock stops a pipe, so the next one goes round.", "classic", "{" DEEP_VIEW "}", SHALLOW, MakeLandWith(&LevelGenInput::RockAmount, 3, "plains"), DrillAroundObstacle},
    Script{"lava", "Lava burns a pipe, so the next one goes round.", "vantrel", "{" DEEP_VIEW "}", SHALLOW, MakeLandWith(&LevelGenInput::LavaAmount, 3, "volcano"), DrillAroundObstacle},
    Script{"rock_drill", "Rock stops a pipe until the rig gets a better drill.", "classic", "{" DEEP_VIEW ", \"RigDrillPrice\": 200}", SHALLOW, MakeLandWith(&LevelGenInput::RockAmount, 3, "snow"), GoThrough},
    Script{"dynamite", "Dynamite makes way through rock.", "underground", "{" DEEP_VIEW "}", SHALLOW, MakeLandWith(&LevelGenInput::HardRockAmount, 3, "cliffs"), Dynamite, 1},
    Script{"fast_drill", "Of two pipes the one with the better drill wins.", "classic", "{}", "{}", Land("desert", 2000), Race},
    Script{"spill", "A full rig spills until wagons come.", "classic", "{}", "{}", Land("fertile", 8000), Spill},
    Script{"silo", "Wagons bring oil to a silo, which keeps it.", "classic", "{}", "{}", Land("plains", 8000), Silo},
    Script{"supersilo", "Two silos become a giant.", "vantrel", "{}", "{}", Land("plains", 8000), SuperSilo},
    Script{"wagon", "Small wagons become larger ones.", "vantrel", "{}", "{}", Land("fertile", 8000), Wagons},
    Script{"gas", "Gas reaches a buyer, and his price rises.", "classic", "{}", "{}", Land("desert", 2000, 1500), ConnectGasLeft},
    Script{"gas_right", "Gas reaches the other buyer, too.", "vantrel", "{}", "{}", Land("desert", 2000, 1500), ConnectGasRight},
    Script{"ring", "A closed ring of pipes makes a gas well grow.", "vantrel", "{\"ThermalGasGrowth\": 500}", "{}", Land("volcano", 2000, 800), Ring},
    Script{"heat", "Lava's heat reaches a shut joint in gas, and the gas grows.", "vantrel", "{" DEEP_VIEW ", \"HeatResistance\": 1, \"HeatGasGrowth\": 150}", SHALLOW, HotLand(2000, 800), HeatGas},
    Script{"boil", "Lava's heat reaches a shut joint in oil, and the oil becomes gas.", "vantrel", "{" DEEP_VIEW ", \"HeatResistance\": 1, \"HeatConversionAmount\": 25}", SHALLOW, HotLand(3000, 0), BoilOil},
    Script{"petrol", "A refinery gets water and makes petrol.", "underground", "{" REFINERY "}", "{}", Land("valley", 8000, 0, 2500), Petrol},
    Script{"thirst", "A refinery without water blows up.", "underground", "{" REFINERY ", \"RefineryOverheatTimer\": 8}", "{}", Land("valley", 8000), ShowWaterShortage},
    Script{"boost", "A boosted refinery works faster.", "underground", "{" REFINERY ", \"RefineryBoostProductionMultiplier\": 1.5}", "{}", Land("cliffs", 8000, 0, 2500), Boost},
    Script{"deep_water", "With water a pipe drills faster.", "levelconfig_deep_mode", "{}", "{}", Land("underground", 0, 0, 900), DeepWater, 0, true},
    Script{"gem", "A mole fetches a gem.", "levelconfig_deep_mode", "{}", "{}", Land("underground", 0, 0, 900), DeepGem, 0, true},
};
// clang-format on

}  // namespace

std::span<const Script> GetScripts() { return Scripts; }

}  // namespace Clips
