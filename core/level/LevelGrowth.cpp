#include <algorithm>

#include "core/level/Level.hpp"
#include "core/level/WellCollision.hpp"
#include "core/maths/Collision.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

// --- Gas wells grow by heat or within a thermal loop. The loop stops at the first well whose growth is 0; recordings
// rely on this. Removed pipes and joints still block growth, and lava is tested against the current outline: the rules
// require it.
void Level::DoGasWellGrowthTick() {
    static const Fix32 restHeat(0.001f);
    for (Well& well : data->Wells) {
        if (well.Supply.Oil > 0) continue;
        if (Elbow* converter = FindHeatGrowthConverter(well)) {
            Fix32 heat = converter->Heat - restHeat;
            if (heat < restHeat) return;
            converter->Heat = restHeat;
            if (heat > config.HeatGrowthThreshold)
                heat = config.HeatGrowthThreshold +
                       Fix32::Pow(heat - config.HeatGrowthThreshold, config.HeatGrowthExponent);
            const Fix32 growth = config.HeatGasGrowth * heat;
            if (growth <= 0) return;
            if (well.Supply.Gas < well.Storage.Gas)
                well.Supply.Gas = TMath::Min(well.Storage.Gas, well.Supply.Gas + growth);
            else
                GrowWell(well, growth, true);
            continue;
        }
        if (well.ThermalGrowth <= 0 || !well.ThermalGrowthPossible()) continue;
        const auto crosses = [&](const Pipe& pipe) { return PipeCrosses(pipe, well); };
        if (std::any_of(data->Pipes.begin(), data->Pipes.end(), crosses)) {
            well.SetThermalGrowthPossible(false);
            continue;
        }
        const Fix32 growth = config.ThermalGasGrowth * well.ThermalGrowth * config.TickDelay;
        if (growth <= 0) return;
        GrowWell(well, growth, false);
    }
}

// Returns the hot joint that makes the well grow, or null.
Elbow* Level::FindHeatGrowthConverter(const Well& well) {
    if (!well.HeatGrowthPossible() || well.converterElbowIndex == -1) return nullptr;
    Elbow& elbow = data->Elbows[well.converterElbowIndex];
    const bool grows = (HeatGrowthEnabled(config) && elbow.Well()->Supply.Gas > 0) ||
                       (HeatConversionEnabled(config) && elbow.Well()->Supply.Oil > 0);
    return grows && elbow.Converter() && elbow.Heat > 0 ? &elbow : nullptr;
}

bool PipeCrosses(const Pipe& pipe, const Well& well) {
    const GamePosition toStart = pipe.StartElbow().Position - well.Position;
    return Fix32::Abs(GamePosition::Dot(pipe.perpendicualarDirection, toStart)) < well.Radius &&
           Collision::WellPipeIntersect(well, pipe);
}

// Increases the well's storage and area by the same factor, unless the new outline would touch something. A covered
// joint ends this kind of growth; the level's edge, another well or lava ends both. DoTick allows growth by heat again
// while the well has space for gas.
void Level::GrowWell(Well& well, Fix32 growth, bool byHeat) {
    const Fix64 factor = (well.Storage.Gas + growth) / well.Storage.Gas;
    const Fix32 scale = Fix32::Sqrt(Fix32(factor));
    const Fix32 radius = well.Radius * scale;
    std::vector<GamePosition>& corners = network.GrownCorners;
    corners.clear();
    for (const GamePosition corner : well.Corners) corners.push_back(TMath::Lerp(well.Position, corner, scale));

    const bool inBounds =
        std::all_of(corners.begin(), corners.end(), [&](GamePosition c) { return InBounds(config, c); });
    if (inBounds && CoversJoint(well, corners, radius, byHeat)) {
        byHeat ? well.SetHeatGrowthPossible(false) : well.SetThermalGrowthPossible(false);
        return;
    }
    if (!inBounds || MeetsOtherWell(well, corners, radius) || ReachesLava(well, radius)) {
        well.SetHeatGrowthPossible(false);
        well.SetThermalGrowthPossible(false);
        return;
    }
    std::copy(corners.begin(), corners.end(), well.Corners.begin());
    well.Radius = radius;
    well.RadiusSquared = radius * radius;
    well.Storage = well.Storage * factor;
    well.Supply = well.Supply * factor;
    if (well.WellShapeUpdated) well.WellShapeUpdated.Raise(*this, {.Well = well, .GrowthFactor = factor});
}

bool Level::CoversJoint(const Well& well, const std::vector<GamePosition>& corners, Fix32 radius,
                        bool ignoresOwnPipes) const {
    const Fix64 reach(radius * radius);
    for (const Elbow& elbow : data->Elbows) {
        if (elbow.Position.DistanceToSquared(well.Position) > reach) continue;
        if (ignoresOwnPipes && elbow.Well() == &well) continue;
        for (size_t i = 0; i < corners.size(); ++i) {
            const GamePosition next = corners[i + 1 == corners.size() ? 0 : i + 1];
            if (Collision::PointInTriangle(elbow.Position, {well.Position, corners[i], next})) return true;
        }
    }
    return false;
}

bool Level::MeetsOtherWell(const Well& well, const std::vector<GamePosition>& corners, Fix32 radius) const {
    for (const Well& other : data->Wells) {
        if (&other == &well) continue;
        const Fix32 reach = radius + other.Radius;
        if (other.Position.DistanceToSquared(well.Position) <= Fix32::Mul64(reach, reach) &&
            Collision::WellWellIntersection(corners, other.Corners, well.Position, other.Position))
            return true;
    }
    return false;
}

// Returns whether the well's outline touches lava. `radius` is only used to skip lava pools that are too far away.
bool Level::ReachesLava(const Well& well, Fix32 radius) const {
    const size_t count = well.Corners.size();
    for (const LavaWell& lava : data->LavaWells) {
        if (!Collision::CircleAABBIntersection(well.Position.I, well.Position.J, radius, lava.Left, lava.Right,
                                               lava.Top, lava.Bottom))
            continue;
        for (size_t i = 0; i < count; ++i) {
            const GamePosition corner = well.Corners[i];
            if (!Collision::PointInBoxStrict(corner.I, corner.J, lava.Left, lava.Top, lava.Right, lava.Bottom))
                continue;
            for (const size_t neighbour : {i == 0 ? count - 1 : i - 1, i + 1 == count ? 0 : i + 1})
                for (const LineSegment& segment : lava.OutlineSegments)
                    if (Collision::SegmentsIntersect(corner, well.Corners[neighbour], segment.begin, segment.end))
                        return true;
        }
    }
    return false;
}

Well& Level::CreateOilWellWithCorners(GamePosition position, Fix32 radius, Fix32 borderThickness) {
    Well& well = data->Wells.Add(config, position, radius);
    const Fix32 none;
    well.BorderThickness = borderThickness;
    well.Supply = Container::OilSupply(well.Storage.Oil);
    well.Corners = {position + GamePosition(none, -radius), position + GamePosition(radius, none),
                    position + GamePosition(none, radius), position + GamePosition(-radius, none)};
    return well;
}

// --- Rigs that stay too full spill oil; gas and water escape at once.
void Level::DoSpillageTick() {
    const Fix64 fullFrom = Fix64(config.RigOilCapacity) - config.RigRequiredFreeSpace;
    for (Rig& rig : data->Rigs) {
        const bool wasBreached = rig.OverflowTimer >= config.RigTimer;
        if (rig.Supply.Oil > fullFrom) {
            const bool starts = rig.OverflowTimer == 0;
            rig.OverflowTimer += config.TickDelay;
            if (starts && rig.RigOverflowTimerStarted) rig.RigOverflowTimerStarted.Raise(*this, {rig});
        } else if (rig.OverflowTimer > 0) {
            rig.OverflowTimer = Fix32::Zero();
            if (rig.RigOverflowTimerStopped) rig.RigOverflowTimerStopped.Raise(*this, {rig});
        }
        if (rig.OverflowTimer >= config.RigTimer) {
            if (!wasBreached && rig.RigOverflowTimerBreached) rig.RigOverflowTimerBreached.Raise(*this, {rig});
            // Every rig that can spill oil draws one random number per tick, even if it doesn't spill. All later random
            // numbers depend on this.
            const Fix32 luck = data->Random.Range(Fix32::Zero(), Fix32::One());
            if (luck < config.RigSpillageChance * config.TickDelay) {
                const Fix64 spilled = TMath::Clamp(rig.Supply.Oil - fullFrom, Fix64::Zero(), rig.Supply.Oil);
                if (spilled > 0) {
                    rig.Supply.Oil -= spilled;
                    RigSpillOil(rig, spilled);
                    if (rig.RigSpilledOil) rig.RigSpilledOil.Raise(*this, {rig, Fix32(spilled)});
                }
            }
        }
        if (rig.Supply.Gas > 0) {
            const Fix64 vented = std::exchange(rig.Supply.Gas, Fix64());
            if (rig.RigSpilledGas) rig.RigSpilledGas.Raise(*this, {rig, vented});
        }
        if (rig.Supply.Water > 0) {
            const Fix64 vented = std::exchange(rig.Supply.Water, Fix64());
            if (rig.RigSpilledWater) rig.RigSpilledWater.Raise(*this, {rig, vented});
        }
    }
}

void Level::RigSpillOil(Rig& rig, Fix64 spillage) {
    rig.TotalSpillage += spillage;
    if (Stats) Stats->AddSpillage(spillage, GetStatisticsDay());
}

}  // namespace Gushmere
