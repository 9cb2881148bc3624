/*
 * Estimates the water within reach of a joint, adds up the water of the drilled wells, and takes
 * water out of them for a consuming pipe. Removal drains wells in the order of the joints and
 * notes which joints supplied water. A breadth-first search from the consumer then finds these
 * joints and marks the pipes between them. The steps share buffers in network, which are reset
 * before use, so the marking depends on the sources noted by the removal just before it.
 */
#include <limits>
#include <stdexcept>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

// Water for drilling: the estimate for planned pipes, and the total supply of deep mode, which all drills share.
namespace Gushmere {

Fix64 Level::GetWaterSupply(Elbow& elbow, Fix64& capacity) {
    std::vector<Elbow*> elbows;
    const std::vector<Well*> wells = GetConnectedWaterWells(elbow, false, elbows);
    Fix64 supply;
    Fix64 elbowWater;
    capacity = {};
    for (const Well* well : wells) {
        supply += well->Supply.Water;
        capacity += well->Storage.Water;
    }
    for (const Elbow* reached : elbows) {
        elbowWater += reached->Supply.Water;
        // The sign is 1 for a joint that holds water and 0 for an empty one, so empty joints add
        // no capacity.
        capacity += Fix64(config.ElbowWaterStorage) * Fix64::Sign(reached->Supply.Water);
    }
    const Fix64 share = elbow.Supply.Water / Fix64(config.DrillWaterConsumption);
    // Water in the joints counts only in proportion to what the given joint holds. With a
    // consumption of 4 and 1 in that joint, a quarter is counted; from 4 upwards, all of it.
    supply += elbowWater * TMath::Clamp(share, Fix64::Zero(), Fix64::One());
    // This lower limit doesn't depend on the search, so it also applies when no well is connected.
    capacity = TMath::Max(capacity, Fix64(config.WellWaterFactor) * Fix64(22) * Fix64::Pi());
    return supply;
}

// Returns the water of all connected wells. A well counts only once, even if several joints have been drilled into it.
Fix64 Level::GetTotalWaterInNetwork() const {
    std::vector<uint8_t>& seen = network.WellSeen;
    seen.assign(static_cast<size_t>(data->Wells.Count()), 0);
    Fix64 total;
    for (const Elbow& elbow : data->Elbows) {
        if (elbow.Destroyed || !elbow.Done || elbow.WellIndex == -1) continue;
        if (seen[static_cast<size_t>(elbow.WellIndex)]++ == 0) total += data->Wells[elbow.WellIndex].Supply.Water;
    }
    return total;
}

// The amount must not exceed what GetTotalWaterInNetwork returns. A shortage is noticed only after
// the loop, when the wells have already been drained, and then throws. For 40 from wells with 30
// and 50, the first gives 30 and the second 10.
void Level::RemoveWaterFromNetwork(Fix64 amount, Pipe& consumer) {
    if (amount == 0) return;
    std::vector<uint8_t>& source = network.WaterSource;
    source.assign(static_cast<size_t>(data->Elbows.Count()), 0);
    int sources = 0;
    for (Elbow& elbow : data->Elbows) {
        if (amount <= 0) break;
        if (elbow.Destroyed || !elbow.Done || elbow.WellIndex == -1) continue;
        Well& well = data->Wells[elbow.WellIndex];
        const Fix64 taken = TMath::Min(amount, well.Supply.Water);
        // Skips empty wells, including one that an earlier joint has just emptied, so that their
        // joints don't count as sources.
        if (taken <= 0) continue;
        amount -= taken;
        well.Supply.Water -= taken;
        elbow.LastWellTransfer.Water += taken;
        source[static_cast<size_t>(elbow.index)] = true;
        ++sources;
    }
    if (amount != 0)
        throw std::runtime_error("Error while removing water, remaining water to remove: " + amount.ToString());
    MarkWaterPaths(sources, consumer);
}

// Marks the route of the water, so that it can be displayed. Pipes on the shortest path from each source to the
// consumer get a flow of 100, whose sign is the direction.
void Level::MarkWaterPaths(int unreached, Pipe& consumer) {
    static constexpr int NotYet = -1;
    const std::vector<uint8_t>& source = network.WaterSource;
    std::vector<int>& distance = network.ElbowDistance;
    std::vector<Elbow*>& frontier = network.Frontier;
    std::vector<Elbow*>& next = network.NextFrontier;
    distance.assign(static_cast<size_t>(data->Elbows.Count()), NotYet);
    frontier.clear();
    next.clear();

    const auto distanceOf = [&](const Elbow& elbow) -> int& { return distance[static_cast<size_t>(elbow.index)]; };
    const auto isSource = [&](const Elbow& elbow) { return source[static_cast<size_t>(elbow.index)] != 0; };
    // Walks from a source to the consumer by always stepping to the neighbour with the least
    // distance, until that distance is 0.
    const auto followUpstream = [&](Elbow& from) {
        for (Elbow* at = &from;;) {
            Pipe* way = nullptr;
            Elbow* nearest = nullptr;
            int least = std::numeric_limits<int>::max();
            for (Pipe* pipe : at->ConnectedPipes) {
                for (Elbow* end : {&pipe->StartElbow(), &pipe->EndElbow()}) {
                    if (end == at || distanceOf(*end) == NotYet || distanceOf(*end) >= least) continue;
                    least = distanceOf(*end);
                    nearest = end;
                    way = pipe;
                }
            }
            // Happens if the source is the consumer's only finished end, since its neighbours have
            // no distance yet.
            if (!way) return;
            // Water runs towards the nearest joint, so the flow is negative when that is the start
            // of the pipe.
            way->Flow = Container::WaterSupply(Fix64(nearest == &way->StartElbow() ? -100 : 100));
            if (least == 0) return;
            at = nearest;
        }
    };

    for (Elbow* end : {&consumer.StartElbow(), &consumer.EndElbow()}) {
        // The second test keeps a joint from being entered twice if both ends are the same.
        if (!end->Done || distanceOf(*end) == 0) continue;
        distanceOf(*end) = 0;
        frontier.push_back(end);
        // If this brings the count to zero, the search below doesn't run.
        if (isSource(*end)) --unreached;
    }
    // Joints in the frontier are passed - 1 steps from the consumer. A source two steps away is
    // thus traced when passed is 3, and all shorter distances are known by then.
    for (int passed = 1; unreached > 0 && !frontier.empty(); ++passed) {
        next.clear();
        for (Elbow* elbow : frontier) {
            if (isSource(*elbow)) {
                followUpstream(*elbow);
                // Water sources at the ends of the consuming pipe (passed == 1) were already counted above.
                if (passed > 1 && --unreached == 0) return;
            }
            for (const Pipe* pipe : elbow->ConnectedPipes) {
                for (Elbow* end : {&pipe->StartElbow(), &pipe->EndElbow()}) {
                    // The first distance found is the shortest, so it is never overwritten. This
                    // also ends the search in loops of pipes.
                    if (!end->Done || distanceOf(*end) != NotYet) continue;
                    distanceOf(*end) = passed;
                    next.push_back(end);
                }
            }
        }
        std::swap(frontier, next);
    }
}

}  // namespace Gushmere
