/*
 * Finds what lies at a position, walks the network of joints and pipes, spreads upgrades through
 * it, and closes or reopens joints. The walks go from an elbow through its ConnectedPipes to both
 * ends of each pipe and mark visited elbows by index, so an elbow's index must stay below the
 * number of elbows. Destroyed pipes remain in those lists, and each walk has to skip them. Both
 * longer searches keep their own stack instead of calling themselves.
 */
#include <algorithm>

#include "core/level/Level.hpp"
#include "core/maths/Collections.hpp"
#include "core/maths/Collision.hpp"

namespace Gushmere {

namespace {

template <class Formation>
bool IsInBoundingBox(const Formation& formation, GamePosition p) {
    // The comparisons are strict, so a position on the edge of the box counts as outside.
    return formation.Left < p.I && p.I < formation.Right && formation.Top < p.J && p.J < formation.Bottom;
}

}  // namespace

// --- Finding objects at a position

Elbow* ElbowAt(LevelData& data, const LevelConfig& config, GamePosition position) {
    // The limit is inclusive, and the first elbow in the list that lies within it is returned,
    // even if a later one is nearer.
    const Fix64 reach(config.ElbowMinDistance * config.ElbowMinDistance);
    for (Elbow& elbow : data.Elbows)
        if (!elbow.Destroyed && elbow.Position.DistanceToSquared(position) <= reach) return &elbow;
    return nullptr;
}

Elbow* ElbowNearest(LevelData& data, GamePosition position, Fix32 range) {
    Elbow* nearest = nullptr;
    // Starts at the squared range and accepts smaller distances, so an elbow at exactly the range
    // isn't found. Of two equally near elbows, the earlier one is kept.
    Fix64 least = Fix32::Mul64(range, range);
    for (Elbow& elbow : data.Elbows) {
        if (elbow.Destroyed) continue;
        const Fix64 distance = elbow.Position.DistanceToSquared(position);
        if (distance >= least) continue;
        least = distance;
        nearest = &elbow;
    }
    return nearest;
}

bool ElbowAllowedAt(LevelData& data, const LevelConfig& config, GamePosition position) {
    // This keeps one unit more than the reach of ElbowAt. With a minimum distance of 2, a target
    // within 2 joins the existing elbow, while a new elbow needs a distance of at least 3.
    return ElbowNearest(data, position, config.ElbowMinDistance + 1) == nullptr;
}

// Returns the well at a position, or null if there is none. Since wells don't overlap, only the first one whose circle
// contains the position is tested exactly.
Well* WellAt(LevelData& data, GamePosition position) {
    for (Well& well : data.Wells) {
        if (Fix64(well.RadiusSquared) < well.Position.DistanceToSquared(position)) continue;
        const size_t count = well.Corners.size();
        for (size_t i = 0; i < count; ++i) {
            // The well is a fan of triangles around its centre. With five corners, the last slice
            // joins corner 4 to corner 0 and closes the outline.
            const Triangle slice{well.Position, well.Corners[i], well.Corners[i + 1 == count ? 0 : i + 1]};
            if (Collision::PointInTriangle(position, slice, true, true)) return &well;
        }
        return nullptr;
    }
    return nullptr;
}

bool LavaAt(const LevelData& data, GamePosition position) {
    for (const LavaWell& lava : data.LavaWells) {
        if (!IsInBoundingBox(lava, position)) continue;
        for (const Triangle& triangle : lava.Lavas)
            if (Collision::PointInTriangle(position, triangle)) return true;
    }
    return false;
}

// Hard rock takes precedence where formations overlap. A hit on soft rock is therefore just
// remembered while the search goes on, and if several soft formations match, the last one is
// returned.
const RockWell* RockAt(const LevelData& data, GamePosition position) {
    const RockWell* found = nullptr;
    for (const auto& rock : data.RockWells) {
        if (!IsInBoundingBox(*rock, position)) continue;
        for (size_t i = 0; i < rock->Rocks.size(); ++i) {
            // IsRockDestroyed runs parallel to Rocks, so a destroyed triangle leaves a hole in its
            // formation.
            if (rock->IsRockDestroyed[i] || !Collision::PointInTriangle(position, rock->Rocks[i])) continue;
            if (rock->IsHardRock) return rock.get();
            found = rock.get();
            // Leaves the triangles of this formation alone; the remaining formations are still
            // searched for hard rock.
            break;
        }
    }
    return found;
}

// --- Joints and their connections

Elbow& Level::CreateElbow(GamePosition position) {
    // The count is taken before the elbow is added, so it equals the new elbow's place in the
    // list. The searches use this index for their marks.
    Elbow& elbow = data->Elbows.Add(*this, position, data->Elbows.Count(), false);
    if (const Well* well = WellAt(*data, position)) elbow.WellIndex = data->Wells.IndexOf(*well);
    elbow.OnLava = LavaAt(*data, position);
    // Raised last, so that handlers see the well and the lava already set.
    if (ElbowCreated) ElbowCreated.Raise(*this, {elbow});
    return elbow;
}

// Returns the joint's pipes in the order in which they were added to the level.
std::vector<Pipe*> GetConnectedPipes(const Elbow& elbow) {
    std::vector<Pipe*> pipes;
    for (Pipe* pipe : elbow.ConnectedPipes)
        if (!pipe->Destroyed) pipes.push_back(pipe);
    return pipes;
}

int GetElbowValency(const Elbow& elbow) {
    return static_cast<int>(std::count_if(elbow.ConnectedPipes.begin(), elbow.ConnectedPipes.end(),
                                          [](const Pipe* pipe) { return !pipe->Destroyed; }));
}

bool CanBranchElbow(const LevelConfig& config, const Elbow& elbow) {
    // A rig takes up one branch of its joint. With a limit of 4, a rig's joint with two pipes has
    // 4 - 2 - 1 = 1 branch left, and with three pipes none.
    const int ownPipe = elbow.RigIndex == -1 ? 0 : 1;
    return Fix32::FloorToInt(config.ElbowMaxBranch) - GetElbowValency(elbow) - ownPipe > 0;
}

bool ElbowsConnected(const Elbow& e1, const Elbow& e2) {
    return std::any_of(e1.ConnectedPipes.begin(), e1.ConnectedPipes.end(), [&](const Pipe* pipe) {
        // Both ends are compared because e2 can be the start or the end of the pipe.
        return !pipe->Destroyed && (&pipe->StartElbow() == &e2 || &pipe->EndElbow() == &e2);
    });
}

std::vector<Elbow*> GetOpenNetwork(const LevelData& data, Elbow& elbow) {
    // A closed or unfinished joint has no open network at all. Otherwise the result includes the
    // joint itself, as its first entry.
    if (elbow.Closed || !elbow.Done) return {};
    std::vector<Elbow*> reached{&elbow};
    std::vector<Elbow*> open{&elbow};
    std::vector<bool> seen(static_cast<size_t>(data.Elbows.Count()));
    seen[static_cast<size_t>(elbow.index)] = true;
    while (!open.empty()) {
        const Elbow& current = *open.back();
        open.pop_back();
        for (const Pipe* pipe : current.ConnectedPipes) {
            // A pipe that is being upgraded interrupts the network as a missing one would.
            if (pipe->Destroyed || !pipe->Done || pipe->Upgrading) continue;
            if (pipe->StartElbow().Closed || pipe->EndElbow().Closed) continue;
            for (Elbow* end : {&pipe->StartElbow(), &pipe->EndElbow()}) {
                if (seen[static_cast<size_t>(end->index)]) continue;
                // Marked when it is pushed, not when it is popped, so a joint on a loop of pipes
                // is listed once.
                seen[static_cast<size_t>(end->index)] = true;
                reached.push_back(end);
                open.push_back(end);
            }
        }
    }
    return reached;
}

// Finds all connected wells with a depth-first search, whatever the state of the pipes. It uses an explicit stack,
// because chains of pipes can be very long.
void Level::GetAllConnectedWellsRecursive(Elbow& elbow, bool includeClosedElbows, std::vector<Well*>& wells,
                                          std::vector<Elbow*>& elbows) {
    struct Step {
        Elbow* At;
        size_t NextEnd = 0;  // index of the next pipe end to visit; each connected pipe has two ends
    };
    std::vector<Step> path;
    std::vector<bool> listed(static_cast<size_t>(data->Elbows.Count()));
    // Elbows that the caller passes in count as visited, and the search doesn't go through them.
    // The starting elbow is entered even if it is among them.
    for (const Elbow* known : elbows) listed[static_cast<size_t>(known->index)] = true;

    const auto list = [&](Elbow& found) {
        if (listed[static_cast<size_t>(found.index)]) return false;
        listed[static_cast<size_t>(found.index)] = true;
        elbows.push_back(&found);
        return true;
    };
    const auto enter = [&](Elbow& entered) {
        // In deep mode without water, this turns away the starting elbow too, and the search finds
        // nothing unless closed elbows are included.
        if (!includeClosedElbows && (entered.Closed || (IsDeepMode() && !data->DeepModeUsingWater))) return;
        Well* well = entered.Well();
        if (well && !Contains(wells, well)) wells.push_back(well);
        // This matters for the starting elbow; the others have been listed before they are
        // entered.
        list(entered);
        path.push_back({&entered});
    };

    enter(elbow);
    while (!path.empty()) {
        Step& step = path.back();
        const std::vector<Pipe*>& pipes = step.At->ConnectedPipes;
        if (step.NextEnd == pipes.size() * 2) {
            path.pop_back();
            continue;
        }
        // Even numbers stand for the start of a pipe and odd ones for its end: 5 is the end of
        // pipe 2. One of the two ends is the current elbow, which is already listed and so is
        // passed over.
        const Pipe& pipe = *pipes[step.NextEnd / 2];
        Elbow& end = step.NextEnd % 2 == 0 ? pipe.StartElbow() : pipe.EndElbow();
        // Must come before enter, which can grow the path and so invalidate the reference to this
        // step.
        ++step.NextEnd;
        // An elbow is listed before enter can turn it away. A closed elbow therefore appears in
        // the result, but its well and the pipes behind it don't.
        if (!pipe.Destroyed && list(end)) enter(end);
    }
}

std::vector<Well*> Level::GetConnectedWaterWells(Elbow& elbow, bool includeClosedElbows, std::vector<Elbow*>& elbows) {
    std::vector<Well*> wells;
    elbows.clear();
    GetAllConnectedWellsRecursive(elbow, includeClosedElbows, wells, elbows);
    // Dry wells are removed after the search, so the elbows behind them are still reached and
    // reported.
    std::erase_if(wells, [](const Well* well) { return well->Supply.Water <= 0; });
    return wells;
}

// --- Upgrades spread along finished pipes

void Level::PropagateElbowUpgrades(Elbow& elbow) {
    // The progress in passing a joint's upgrades on to its neighbours: first the speed, then the drill. Each upgraded
    // neighbour passes on its own upgrades before the next one is upgraded.
    struct Step {
        Elbow* From;
        std::vector<Elbow*> Neighbours;
        std::vector<Elbow*> ToUpgrade;
        size_t Next = 0;
        bool Drills = false;
    };
    // Collects neighbours at the starts of pipes before those at the ends. This order decides the
    // order of upgrades and of their events.
    const auto start = [](Elbow& from) {
        Step step{&from, {}, {}};
        for (const Pipe* pipe : from.ConnectedPipes)
            if (!pipe->Destroyed && pipe->Done && &pipe->StartElbow() != &from && pipe->StartElbow().Done)
                step.Neighbours.push_back(&pipe->StartElbow());
        for (const Pipe* pipe : from.ConnectedPipes)
            if (!pipe->Destroyed && pipe->Done && &pipe->EndElbow() != &from && pipe->EndElbow().Done)
                step.Neighbours.push_back(&pipe->EndElbow());
        // Only slower neighbours are upgraded. In a chain with speed tiers 2, 0 and 1, the middle
        // joint rises to 2 and then passes 2 on to the last.
        for (Elbow* neighbour : step.Neighbours)
            if (!neighbour->Destroyed && neighbour->SpeedTier < from.SpeedTier) step.ToUpgrade.push_back(neighbour);
        return step;
    };

    std::vector<Step> path;
    path.push_back(start(elbow));
    while (!path.empty()) {
        Step& step = path.back();
        const Elbow& from = *step.From;
        if (step.Next == step.ToUpgrade.size()) {
            if (step.Drills) {
                path.pop_back();
                continue;
            }
            step.Drills = true;
            step.Next = 0;
            step.ToUpgrade.clear();
            // The drill list is built after the speed phase has ended, so neighbours that got a
            // drill from a deeper step in the meantime are left out.
            for (Elbow* neighbour : step.Neighbours)
                if (!neighbour->Destroyed && !neighbour->HasDrill && from.HasDrill) step.ToUpgrade.push_back(neighbour);
            continue;
        }
        // Next is advanced before the push at the end of the loop, which can move the steps in
        // memory and invalidate this reference.
        Elbow& neighbour = *step.ToUpgrade[step.Next++];
        if (step.Drills) {
            neighbour.HasDrill = true;
            if (neighbour.ElbowDrillUpgradePropagated) neighbour.ElbowDrillUpgradePropagated.Raise(*this, {neighbour});
            if (neighbour.ElbowDrillUpgraded) neighbour.ElbowDrillUpgraded.Raise(*this, {neighbour});
        } else {
            neighbour.SpeedTier = from.SpeedTier;
            if (neighbour.ElbowSpeedUpgradePropagated) neighbour.ElbowSpeedUpgradePropagated.Raise(*this, {neighbour});
            if (neighbour.ElbowSpeedUpgraded) neighbour.ElbowSpeedUpgraded.Raise(*this, {neighbour});
        }
        path.push_back(start(neighbour));
    }
}

// --- Closing and reopening

bool Level::ToggleElbow(Elbow& elbow) {
    if (!ElbowToggleAvailable(config) || elbow.Destroyed || !AcceptsCommand(CommandIDs::TOGGLEELBOW)) return false;
    const Fix64 price(config.ElbowWrapPrice);
    // A joint that was closed before it was finished is reopened for free, and the earlier price
    // is given back. A finished joint costs the price each time it is closed or opened.
    if (!elbow.Done && elbow.Closed) {
        StoreReplay(CommandIDs::TOGGLEELBOW, elbow.index);
        Pay(-price);
        // A negative price lowers the expense and the day's spending. TakeOwnPart clamps it to 0
        // lent money, so the loan isn't touched. After the regular days the refund is paid but not
        // booked.
        if (currentDay < totalDays) AddExpense(&LevelStats::SpentOnElbowClose, -price);
        elbow.Closed = false;
        if (elbow.ElbowCloseRefunded) elbow.ElbowCloseRefunded.Raise(*this, {elbow, -price});
        if (elbow.ElbowToggled) elbow.ElbowToggled.Raise(*this, {elbow, -price});
        return true;
    }
    if (!CanAffordElbowToggle(*data, config))
        return Refuse(CouldNotAffordException("Could not afford to toggle elbow while we are playing a replay"));
    StoreReplay(CommandIDs::TOGGLEELBOW, elbow.index);
    Pay(price, &LevelStats::SpentOnElbowClose);
    elbow.Closed = !elbow.Closed;
    if (elbow.ElbowToggled) elbow.ElbowToggled.Raise(*this, {elbow, price});
    // Comes after the change of Closed. An unfinished joint needs no new search.
    if (elbow.Done) FindThermalGrowth();
    return true;
}

}  // namespace Gushmere
