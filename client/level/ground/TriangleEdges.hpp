/*
 * Finds the border of a set of triangles by counting how often each edge occurs, and draws such
 * borders as round lines. Edges match only if both ends are exactly equal, so an edge that meets
 * just half of a neighbour's edge counts as border.
 */
#pragma once
#include <algorithm>
#include <map>
#include <vector>

#include "client/foundation/looks/GushmereHelper.hpp"
#include "core/maths/Shapes.hpp"
#include "engine/render/Mesh.hpp"

namespace Gushmere::Client {

// Returns the outline of a shape made of triangles: the edges that belong to only one triangle.
inline std::vector<LineSegment> GetOuterEdges(const std::vector<Triangle>& triangles) {
    const auto key = [](GamePosition p) { return std::pair(p.I.m_rawValue, p.J.m_rawValue); };
    std::map<std::pair<std::pair<int, int>, std::pair<int, int>>, std::pair<int, LineSegment>> edges;
    for (const Triangle& triangle : triangles) {
        const GamePosition corners[] = {triangle.P1, triangle.P2, triangle.P3};
        for (size_t i = 0; i < 3; ++i) {
            const GamePosition from = corners[i], to = corners[(i + 1) % 3];
            // Neighbours may run along a shared edge in opposite directions, so the ends are
            // sorted to give one key. Two triangles forming a square have five different edges;
            // the diagonal is counted twice and dropped, which leaves four.
            auto& [count, edge] = edges[std::minmax(key(from), key(to))];
            ++count;
            edge = {from, to};
        }
    }
    // The result is sorted by coordinates and not along the outline, so it can't be drawn as one
    // continuous line.
    std::vector<LineSegment> outer;
    for (const auto& [ends, edge] : edges) {
        if (edge.first == 1) outer.push_back(edge.second);
    }
    return outer;
}

inline void AddOutline(Engine::Mesh& mesh, const std::vector<LineSegment>& edges, const GushmereHelper& place,
                       float width, const Engine::Color& color, int corners) {
    for (const LineSegment& edge : edges)
        mesh.AddRoundLine(place.ToWorldPosition(edge.begin), place.ToWorldPosition(edge.end), width, color, corners);
}

}  // namespace Gushmere::Client
