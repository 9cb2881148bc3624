/*
 * Implements the parts of the underground network: joints, the pipes between them, wells, and rock
 * and lava formations. Joints refer to wells, rigs and other objects by index and look them up
 * through the level, while pipes hold pointers to their two joints and register themselves there.
 * Finishing and destroying set a flag and take effect once, so repeated calls raise no further
 * events. The property setters raise their event before storing the new value.
 */
#include "core/level/Network.hpp"

#include <algorithm>

#include "core/level/Level.hpp"

namespace Gushmere {

Elbow::Elbow(Gushmere::Level& level, GamePosition position, int index, bool done)
    : Position(position), Done(done), index(index), level(&level) {}

// Handlers that read the joint during the event still see the old value; the new one is in the
// event's arguments.
void Elbow::SetConverter(bool value) {
    if (value == converter) return;
    if (ElbowConverterChanged) ElbowConverterChanged.Raise(*this, {*this, converter, value});
    converter = value;
}

void Elbow::Finish() {
    if (Done) return;
    Done = true;
    if (ElbowFinished) ElbowFinished.Raise(*this, {*this});
    // The type needs its namespace here because the method Well hides its name inside Elbow.
    if (Gushmere::Well* well = Well(); well && well->WellDrilled) well->WellDrilled.Raise(*this, {*well});
}

// Only sets the flag. The joint stays in its list and its pipes stay connected, so code that walks
// the joints has to test Destroyed itself.
void Elbow::Destroy() {
    if (Destroyed) return;
    Destroyed = true;
    if (ElbowDestroyed) ElbowDestroyed.Raise(*this, {*this});
}

// The joint and its well are checked separately and not added up: for a requirement of 5, 3 in the
// joint and 4 in the well aren't enough. Exactly 5 isn't enough either.
bool Elbow::ContainsSufficientWaterForDrill(Fix64 requiredWater) const {
    if (Closed) return false;
    if (Done && Supply.Water > requiredWater) return true;
    const Gushmere::Well* well = Well();
    return well && well->Supply.Water > requiredWater;
}

// Callers must expect null, because WellIndex is -1 for a joint without a well.
Well* Elbow::Well() const { return level->Data().Wells.Find(WellIndex); }
Company* Elbow::Company() const { return level->Data().Companies.Find(CompanyIndex); }
Rig* Elbow::Rig() const { return level->Data().Rigs.Find(RigIndex); }
Rig* Elbow::Driller() const { return level->Data().Rigs.Find(DrillerRigIndex); }
Refinery* Elbow::Refinery() const { return level->Data().Refineries.Find(RefineryIndex); }

std::string Elbow::ToString() const { return "Elbow" + Position.ToString(); }

Pipe::Pipe(Gushmere::Level& level, int startElbowIndex, int endElbowIndex, int pipeIndex, bool done, int tier)
    : startElbow(&level.Data().Elbows[startElbowIndex]),
      endElbow(&level.Data().Elbows[endElbowIndex]),
      Tier(tier),
      Done(done),
      StartElbowIndex(startElbowIndex),
      EndElbowIndex(endElbowIndex),
      index(pipeIndex),
      level(&level) {
    // Both joints now store the address of this pipe, so it must not move in memory while they
    // list it.
    startElbow->ConnectedPipes.push_back(this);
    endElbow->ConnectedPipes.push_back(this);
    direction = (endElbow->Position - startElbow->Position).Normalized();
    // A quarter turn of the direction: (1, 0) becomes (0, -1).
    perpendicualarDirection = {direction.J, -direction.I};
    CalculateLength();
}

// The length is stored, so it has to be calculated again if a joint moves. The directions aren't
// updated here.
void Pipe::CalculateLength() { Length = startElbow->Position.DistanceTo(endElbow->Position); }

void Pipe::FinishUpgrade() {
    if (!Upgrading) return;
    UpgradeProgress = Fix32::One();
    Upgrading = false;
    ++Tier;
}

void Pipe::Destroy() {
    if (Destroyed) return;
    Destroyed = true;
    if (PipeDestroyed) PipeDestroyed.Raise(*this, {*this});
}

// Unfinished pipes are measured from the finished joint. With the start at 0, the end at 10, only
// the end finished and a ProgressEnd of 0.3, the position is 7.
GamePosition Pipe::DrillPosition() const {
    if (Done) return endElbow->Position;
    const bool fromStart = startElbow->Done;
    const Fix32 t = Upgrading ? UpgradeProgress : fromStart ? ProgressStart : ProgressEnd;
    return fromStart ? GamePosition::Lerp(startElbow->Position, endElbow->Position, t)
                     : GamePosition::Lerp(endElbow->Position, startElbow->Position, t);
}

Fix32 Pipe::OilTransferSpeed() const { return GetPipeOilTransferSpeed(level->Config(), *this); }
Fix32 Pipe::GasTransferSpeed() const { return GetPipeGasTransferSpeed(level->Config(), *this); }
Fix32 Pipe::WaterTransferSpeed() const { return GetPipeWaterTransferSpeed(level->Config(), *this); }

Well::Well(const LevelConfig& config, GamePosition position, Fix32 radius)
    : Position(position), Radius(radius), RadiusSquared(radius * radius) {
    // Converts to Fix64 before multiplying by the area. A factor of 2 and a radius of 3 give 18
    // times pi, about 56.5.
    const auto storage = [&](Fix32 factor) { return Fix64(factor) * Fix64::Pi() * Fix64(RadiusSquared); };
    Storage = {storage(config.WellOilFactor), storage(config.WellGasFactor), storage(config.WellWaterFactor), {}};
}

void Well::SetThermalGrowthPossible(bool value) {
    if (value == thermalGrowthPossible) return;
    if (ThermalGrowthPossibleChanged) ThermalGrowthPossibleChanged.Raise(*this, {*this, thermalGrowthPossible, value});
    thermalGrowthPossible = value;
}

void Well::SetHeatGrowthPossible(bool value) {
    if (value == heatGrowthPossible) return;
    if (HeatGrowthPossibleChanged) HeatGrowthPossibleChanged.Raise(*this, {*this, heatGrowthPossible, value});
    heatGrowthPossible = value;
}

namespace {
template <class Formation>
void SetBounds(Formation& formation, const std::vector<Triangle>& triangles) {
    if (triangles.empty()) return;
    // Starts from a real corner, because starting from zero would stretch the bounds to the
    // origin. Top is the smallest J. The corners (2, 3), (5, 1) and (4, 7) give left 2, right 5,
    // top 1 and bottom 7.
    formation.Left = formation.Right = triangles[0].P1.I;
    formation.Top = formation.Bottom = triangles[0].P1.J;
    for (const Triangle& triangle : triangles) {
        for (const GamePosition corner : {triangle.P1, triangle.P2, triangle.P3}) {
            formation.Left = std::min(formation.Left, corner.I);
            formation.Right = std::max(formation.Right, corner.I);
            formation.Top = std::min(formation.Top, corner.J);
            formation.Bottom = std::max(formation.Bottom, corner.J);
        }
    }
}
}  // namespace

// The size comes from the member Rocks, because the parameter has been moved from. Rocks must
// therefore be declared before IsRockDestroyed, as members are initialised in the order of
// declaration.
RockWell::RockWell(std::vector<Triangle> rocks, bool isHardRock)
    : Rocks(std::move(rocks)), IsRockDestroyed(Rocks.size(), false), IsHardRock(isHardRock) {
    SetBounds(*this, Rocks);
}

LavaWell::LavaWell(std::vector<Triangle> lavas, std::vector<LineSegment> outlineSegments)
    : Lavas(std::move(lavas)), OutlineSegments(std::move(outlineSegments)) {
    // Needs the member, since the parameter lavas has given up its contents.
    SetBounds(*this, Lavas);
}

}  // namespace Gushmere
