#include <algorithm>
#include <cmath>

#include "core/maths/Collision.hpp"
#include "core/player/ScriptedPlayer.hpp"

// What the scripted player sees of the ground, and how it finds routes for pipes.
namespace Gushmere {

namespace {

double Distance(GamePosition a, GamePosition b) { return a.DistanceTo(b).Double(); }

GamePosition Beside(GamePosition from, GamePosition to, double t, double offset) {
    const double di = (to.I - from.I).Double();
    const double dj = (to.J - from.J).Double();
    const double length = std::max(1.0, std::sqrt(di * di + dj * dj));
    return {Fix32(from.I.Double() + di * t - dj / length * offset),
            Fix32(from.J.Double() + dj * t + di / length * offset)};
}
}  // namespace

void ScriptedPlayer::Look() {
    LevelData& data = level.Data();
    known.resize(static_cast<size_t>(data.Wells.Count()));
    attempts.resize(known.size());
    for (int w = 0; w < data.Wells.Count(); ++w)
        if (!known[static_cast<size_t>(w)] && !data.Ground.FogAt(data.Wells[w].Position))
            known[static_cast<size_t>(w)] = true;
    for (const Dowser& dowser : data.Dowsers)
        if (dowser.Done && dowser.TargetWellIndex >= 0) known[static_cast<size_t>(dowser.TargetWellIndex)] = true;
}

// Returns whether a straight pipe meets no visible obstacle.
bool ScriptedPlayer::IsPassable(GamePosition from, GamePosition to, int fromElbow, int toElbow) const {
    LevelData& data = level.Data();
    for (const Pipe& pipe : data.Pipes) {
        if (pipe.Destroyed) continue;
        const auto touches = [&](int elbow) {
            return elbow >= 0 && (pipe.StartElbowIndex == elbow || pipe.EndElbowIndex == elbow);
        };
        if (touches(fromElbow) || touches(toElbow)) continue;
        if (Collision::SegmentsIntersect(pipe.StartElbow().Position, pipe.EndElbow().Position, from, to)) return false;
    }
    const bool drills = fromElbow >= 0 ? data.Elbows[fromElbow].HasDrill : rules.RigDrillPrice == 0;
    const int steps = std::max(1, static_cast<int>(Distance(from, to) / 5));
    for (int i = 1; i <= steps; ++i) {
        const GamePosition p = GamePosition::Lerp(from, to, Fix32::Ratio(i, steps));
        if (data.Ground.FogAt(p)) continue;
        const RockWell* rock = RockAt(data, p);
        if (rock && (rock->IsHardRock || !drills) && !WellAt(data, p)) return false;
        if (!HasHeatResistance(rules) && LavaAt(data, p) && !WellAt(data, p)) return false;
    }
    return true;
}

// Tries the direct route and several detours, and keeps the most profitable one.
void ScriptedPlayer::Extend(GamePosition start, GamePosition target, int targetElbow, double oil, Route route,
                            Route& best) const {
    const auto offer = [&](std::vector<GamePosition> stops, double length) {
        const double elbows = static_cast<double>(stops.size()) - (targetElbow >= 0 ? 1 : 0);
        const double cost = route.Cost + length * rules.PipeUnitPrice[0].Double() + elbows * rules.ElbowPrice.Double();
        const double gain = Worth(oil, length, route.Backlog) - cost * 1.25;
        if (gain <= best.Gain || !HasMoneyFor(cost)) return;
        best = route;
        best.Stops = std::move(stops);
        best.Cost = cost;
        best.Gain = gain;
    };
    if (IsPassable(start, target, route.From, targetElbow)) return offer({target}, Distance(start, target));
    for (const double offset : {-40.0, 40.0, -90.0, 90.0, -150.0, 150.0}) {
        const GamePosition bend = Beside(start, target, 0.5, offset);
        if (!InBounds(rules, bend) || bend.J > level.Data().CurrentGroundHeight || bend.J < 15) continue;
        if (!ElbowAllowedAt(level.Data(), rules, bend)) continue;
        if (IsPassable(start, bend, route.From, -1) && IsPassable(bend, target, -1, targetElbow))
            offer({bend, target}, Distance(start, bend) + Distance(bend, target));
    }
}

// Estimates the proceeds of a well with the given amount of oil until the end of the level. `backlog` is the oil that
// must flow through the same pipe first.
double ScriptedPlayer::Worth(double oil, double length, double backlog) const {
    if (!style.ComparesCosts) return oil > 0 ? 1e5 : 1e8;
    if (oil <= 0) return 1e8;
    const double pumping = rules.PipeOilTransfer[0].Double();
    const double time = TimeLeft() - length / rules.PipeDrillSpeed[0].Double() - 25 - backlog / pumping;
    return std::min(oil, std::max(0.0, time) * pumping) * std::max(0.4, meanPrice);
}

// Returns for each joint whether oil can flow from it to a rig. Closed joints let nothing through.
std::vector<bool> ScriptedPlayer::FindDrainedJoints() const {
    const LevelData& data = level.Data();
    std::vector<bool> drained(static_cast<size_t>(data.Elbows.Count()));
    for (const Elbow& elbow : data.Elbows) drained[static_cast<size_t>(elbow.index)] = elbow.RigIndex >= 0;
    for (bool grows = true; grows;) {
        grows = false;
        for (const Pipe& pipe : data.Pipes) {
            const Elbow& start = pipe.StartElbow();
            const Elbow& end = pipe.EndElbow();
            if (pipe.Destroyed || start.Closed || end.Closed) continue;
            const auto a = static_cast<size_t>(start.index);
            const auto b = static_cast<size_t>(end.index);
            if (drained[a] == drained[b]) continue;
            drained[a] = drained[b] = grows = true;
        }
    }
    return drained;
}

// Finds a route to a well with the given amount of oil or, if `oil` is 0, to any other target. `best` is replaced only
// by a better route.
void ScriptedPlayer::FindRoute(GamePosition target, int targetElbow, double oil, Route& best) const {
    LevelData& data = level.Data();
    if (target.J > data.CurrentGroundHeight) return;
    const std::vector<bool> drained = FindDrainedJoints();
    std::vector<double> backlog(static_cast<size_t>(data.Rigs.Count()));
    for (const Elbow& elbow : data.Elbows)
        if (!elbow.Destroyed && elbow.WellIndex >= 0 && elbow.DrillerRigIndex >= 0)
            backlog[static_cast<size_t>(elbow.DrillerRigIndex)] += elbow.Well()->Supply.Oil.Double();
    for (const Elbow& elbow : data.Elbows) {
        if (elbow.Destroyed || elbow.Closed || elbow.DrillerRigIndex < 0 || elbow.CompanyIndex >= 0 ||
            elbow.RefineryIndex >= 0 || elbow.index == targetElbow || !CanBranchElbow(rules, elbow))
            continue;
        if (oil > 0 && !drained[static_cast<size_t>(elbow.index)]) continue;
        Route route;
        route.From = elbow.index;
        if (elbow.RigIndex < 0) route.Backlog = backlog[static_cast<size_t>(elbow.DrillerRigIndex)];
        Extend(elbow.Position, target, targetElbow, oil, route, best);
    }
    if (oil > 0 && data.Rigs.Count() < style.MaxRigs && CanAffordRig(data, rules)) {
        for (const int offset : {0, -30, 30, -60, 60, -100, 100}) {
            Route route;
            route.RigPosition = target.I + offset;
            route.Cost = data.OwnedRigs > 0 ? 0 : rules.RigPrice.Double();
            if (RigFits(data, rules, route.RigPosition))
                Extend({route.RigPosition, Fix32::Zero()}, target, targetElbow, oil, route, best);
        }
    }
}

// Builds the route. Returns the last joint, or null if the level refused a segment.
Elbow* ScriptedPlayer::Build(const Route& route) {
    LevelData& data = level.Data();
    Elbow* elbow = route.From >= 0 ? &data.Elbows[route.From] : nullptr;
    if (!elbow) {
        Rig* rig = level.BuyRig(route.RigPosition);
        if (!rig) return nullptr;
        ++actions;
        elbow = &rig->Elbow();
    }
    for (const GamePosition stop : route.Stops) {
        Pipe* pipe = level.BuyPipe(*elbow, stop);
        if (!pipe) return nullptr;
        ++actions;
        elbow = &pipe->EndElbow();
    }
    return elbow;
}

bool ScriptedPlayer::IsRockVisible() const {
    const LevelData& data = level.Data();
    return std::any_of(data.RockWells.begin(), data.RockWells.end(), [&](const auto& rock) {
        return !rock->IsHardRock && !rock->Rocks.empty() &&
               !data.Ground.FogAt(rock->Rocks[rock->Rocks.size() / 2].GetMeanPosition());
    });
}

}  // namespace Gushmere
