#include <algorithm>
#include <optional>
#include <utility>

#include "core/level/Level.hpp"
#include "core/maths/Collision.hpp"
#include "core/maths/TMath.hpp"

// A ring of closed joints around a gas well makes the well grow; the tighter the ring, the faster the growth. The
// search treats the closed part of the network as a planar graph: it traverses all faces and then finds the faces that
// contain each well.
namespace Gushmere {

namespace {

using Face = int;  // the number of an area that is enclosed by pipes

struct ThermalNode {
    GamePosition Position;
    int Valency = 0;
    std::vector<size_t> Leaving{};  // indices of the edges that start here, in order
};

// One direction of a pipe: each pipe has two edges.
struct ThermalEdge {
    int Pipe;
    size_t B;  // the index of the node where the edge begins
    size_t E;  // the index of the node where the edge ends
    GamePosition Begin;
    GamePosition End;
    Fix32 Orientation;
    Fix32 Length;
    std::vector<Face> Faces{};  // the faces on either side of the edge

    bool Holds(Face face) const { return std::find(Faces.begin(), Faces.end(), face) != Faces.end(); }
};

struct ThermalNetwork {
    std::vector<ThermalNode> Nodes{};
    std::vector<ThermalEdge> Edges{};
    int FaceCount = 0;
};

struct ThermalWell {
    Gushmere::Well* Well;
    std::vector<Face> Faces{};
};

// Returns the priority of `to` as the next edge of a face: the edge that turns furthest to one side comes first, and
// returning along the same pipe comes last.
Fix32 TurnPriority(const ThermalEdge& from, const ThermalEdge& to) {
    static const Fix32 nearlyBack(179.99f);
    static const Fix32 pastBack(180.01f);
    static const Fix32 minusNearlyBack(-179.99f);
    static const Fix32 minusPastBack(-180.01f);
    const Fix32 turn = TMath::AngleDifference(from.Orientation, to.Orientation);
    const Fix32 degrees = TMath::Rad2Deg(turn);
    const bool back =
        (minusPastBack <= degrees && degrees <= minusNearlyBack) || (nearlyBack <= degrees && degrees <= pastBack);
    return back ? -Fix32::Pi2() : turn;
}

// Traverses all faces and returns their number.
int WalkFaces(const std::vector<ThermalNode>& nodes, std::vector<ThermalEdge>& edges) {
    int faces = 0;
    for (size_t first = 0; first < edges.size(); ++first) {
        if (!edges[first].Faces.empty()) continue;
        const Face face = faces++;
        for (size_t current = first; !edges[current].Holds(face);) {
            edges[current].Faces.push_back(face);
            std::optional<size_t> next;
            Fix32 best;
            for (const size_t candidate : nodes[edges[current].E].Leaving) {
                if (candidate == current) continue;
                const Fix32 priority = TurnPriority(edges[current], edges[candidate]);
                if (next && priority <= best) continue;
                next = candidate;
                best = priority;
            }
            if (!next) break;
            current = *next;
        }
    }
    return faces;
}

ThermalNetwork ReadNetwork(const LevelData& data, bool onlyClosed) {
    std::vector<ThermalNode> nodes;
    std::vector<ThermalEdge> edges;
    for (const Elbow& elbow : data.Elbows) nodes.push_back({elbow.Position});
    const auto addEdge = [&](const Pipe& pipe, const Elbow& from, const Elbow& to) {
        const auto b = static_cast<size_t>(from.index);
        const auto e = static_cast<size_t>(to.index);
        nodes[b].Leaving.push_back(edges.size());
        edges.push_back({pipe.index, b, e, from.Position, to.Position, from.Position.DirectionTo(to.Position),
                         from.Position.DistanceTo(to.Position)});
        ++nodes[b].Valency;
        ++nodes[e].Valency;
    };
    for (const Pipe& pipe : data.Pipes) {
        const Elbow &start = pipe.StartElbow(), &end = pipe.EndElbow();
        if (!pipe.Done || (onlyClosed ? !start.Closed || !end.Closed : pipe.Destroyed)) continue;
        addEdge(pipe, start, end);
        addEdge(pipe, end, start);
    }
    const int faceCount = WalkFaces(nodes, edges);
    return {std::move(nodes), std::move(edges), faceCount};
}

// Returns a direction for a ray from the well. The ray may cross pipes, but never passes through a joint that connects
// them.
Fix32 FreeDirection(const Well& well, const std::vector<ThermalNode>& nodes) {
    static const Fix32 near(0.0001f);
    std::vector<Fix32> taken;
    for (const ThermalNode& node : nodes)
        if (node.Valency >= 3) taken.push_back(well.Position.DirectionTo(node.Position));
    Fix32 direction;
    bool free = false;
    while (!free && direction <= Fix32::Pi2()) {
        direction += Fix32::FromRaw(65);
        free = std::none_of(taken.begin(), taken.end(),
                            [&](Fix32 other) { return Fix32::Abs(TMath::AngleDifference(direction, other)) < near; });
    }
    return direction;
}

// Returns the faces of the thermal network that surround the well. A face surrounds it if a ray from the well crosses
// the face's edges an odd number of times.
std::vector<Face> FacesAround(const Well& well, const LevelConfig& config, const ThermalNetwork& network) {
    const int faceCount = network.FaceCount;
    if (faceCount == 0) return {};
    const Fix32 direction = FreeDirection(well, network.Nodes), reach = config.LevelHeight + config.LevelHalfWidth * 2;
    const GamePosition end = well.Position + GamePosition(reach * Fix32::Cos(direction), reach * Fix32::Sin(direction));
    std::vector<bool> odd(static_cast<size_t>(faceCount));
    for (const ThermalEdge& edge : network.Edges)
        if (Collision::SegmentsIntersect(edge.Begin, edge.End, well.Position, end))
            for (const Face face : edge.Faces) odd[static_cast<size_t>(face)].flip();
    std::vector<Face> faces;
    for (Face face = 0; face < faceCount; ++face)
        if (odd[static_cast<size_t>(face)]) faces.push_back(face);
    return faces;
}

// Removes the faces (areas between pipes) that contain several wells, since they don't affect any of these wells.
void DropSharedFaces(std::vector<ThermalWell>& wells, int faceCount) {
    std::vector<int> users(static_cast<size_t>(faceCount));
    for (const ThermalWell& well : wells)
        for (const Face face : well.Faces) ++users[static_cast<size_t>(face)];
    for (ThermalWell& well : wells)
        std::erase_if(well.Faces, [&](Face face) { return users[static_cast<size_t>(face)] > 1; });
}

// Removes pipes that have the same area on both sides, because they don't belong to a closed ring.
void DropTwoSidedEdges(const std::vector<ThermalNode>& nodes, std::vector<ThermalEdge>& edges) {
    for (ThermalEdge& edge : edges) {
        for (const size_t back : nodes[edge.E].Leaving) {
            ThermalEdge& reverse = edges[back];
            if (reverse.E != edge.B) continue;
            std::vector<Face> both = edge.Faces;
            std::erase_if(both, [&](Face face) { return !reverse.Holds(face); });
            for (const Face face : both) {
                std::erase(edge.Faces, face);
                std::erase(reverse.Faces, face);
            }
        }
    }
}

void KeepShortestFace(ThermalWell& well, const std::vector<ThermalEdge>& edges) {
    if (well.Faces.size() < 2) return;
    const auto length = [&](Face face) {
        Fix32 total;
        for (const ThermalEdge& edge : edges)
            if (edge.Holds(face)) total += edge.Length;
        return total;
    };
    Face shortest = well.Faces.front();
    for (const Face face : well.Faces)
        if (length(face) < length(shortest)) shortest = face;
    well.Faces = {shortest};
}

// Returns how much a pipe contributes to a well's growth. Long pipes close to the well have the largest effect.
Fix32 Effect(const Well& well, const ThermalEdge& edge) {
    const Fix32 distance = TMath::PointSegmentNearestDistance(well.Position.I, well.Position.J, edge.Begin.I,
                                                              edge.Begin.J, edge.End.I, edge.End.J);
    const Fix32 nearness = Fix32::One() / (distance + 50);
    return TMath::Max(Fix32::Zero(), edge.Length * nearness * nearness);
}

}  // namespace

std::vector<const Well*> FindEncircledGas(const LevelData& data, const LevelConfig& config, bool byClosedJoints) {
    std::vector<const Well*> found;
    const ThermalNetwork network = ReadNetwork(data, byClosedJoints);
    for (const Well& well : data.Wells) {
        if (well.Supply.Gas > 0 && !FacesAround(well, config, network).empty()) found.push_back(&well);
    }
    return found;
}

void Level::FindThermalGrowth() {
    if (!ThermalEnabled(config)) return;
    for (Pipe& pipe : data->Pipes) pipe.Loops = false;
    ThermalNetwork network = ReadNetwork(*data, true);
    std::vector<ThermalEdge>& edges = network.Edges;
    std::vector<ThermalWell> wells;
    for (Well& well : data->Wells) {
        if (well.Supply.Gas <= 0) continue;
        wells.push_back({&well, FacesAround(well, config, network)});
    }
    DropSharedFaces(wells, network.FaceCount);
    DropTwoSidedEdges(network.Nodes, edges);
    for (ThermalWell& well : wells) KeepShortestFace(well, edges);

    std::vector<Well*> grewBefore;
    for (const ThermalWell& thermal : wells) {
        Well& well = *thermal.Well;
        if (well.ThermalGrowth > 0) grewBefore.push_back(&well);
        well.ThermalGrowth = Fix32::Zero();
        for (const ThermalEdge& edge : edges)
            if (!thermal.Faces.empty() && edge.Holds(thermal.Faces.front())) well.ThermalGrowth += Effect(well, edge);
    }
    for (const ThermalWell& thermal : wells) {
        Well& well = *thermal.Well;
        const bool before = std::find(grewBefore.begin(), grewBefore.end(), &well) != grewBefore.end();
        if (thermal.Faces.empty()) {
            if (before) ThermalGrowthEnded.Raise(*this, {well});
            continue;
        }
        std::vector<Pipe*> enclosing;
        for (const ThermalEdge& edge : edges) {
            if (!edge.Holds(thermal.Faces.front())) continue;
            Pipe& pipe = data->Pipes[edge.Pipe];
            pipe.Loops = true;
            enclosing.push_back(&pipe);
        }
        (before ? ThermalGrowthExistingFound : ThermalGrowthFound).Raise(*this, {std::move(enclosing), well});
    }
}

}  // namespace Gushmere
