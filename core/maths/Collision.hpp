#pragma once
#include <vector>

#include "core/maths/Shapes.hpp"

// Intersection tests. Products are computed exactly wherever the result depends on their sign. The comment of each test
// says whether its edges count as inside. Some tests are only used by tools.
namespace Gushmere::Collision {

// Returns whether p lies strictly inside the triangle. The order of the corners doesn't matter.
constexpr bool PointInTriangle(GamePosition p, GamePosition p1, GamePosition p2, GamePosition p3) {
    const GamePosition a = p1 - p;
    const GamePosition b = p2 - p;
    const GamePosition c = p3 - p;
    const auto side = [](GamePosition from, GamePosition to) {
        return Fix64::Sign(Fix32::Mul64(from.I, to.J) - Fix32::Mul64(to.I, from.J));
    };
    const int first = side(a, b);
    return first == side(b, c) && first == side(c, a);
}
constexpr bool PointInTriangle(GamePosition p, const Triangle& t) { return PointInTriangle(p, t.P1, t.P2, t.P3); }
constexpr bool PointInTriangle(Fix32 x, Fix32 y, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, Fix32 x3, Fix32 y3) {
    return PointInTriangle({x, y}, {x1, y1}, {x2, y2}, {x3, y3});
}
// Returns whether p lies in the triangle. For a point on an edge or a corner, returns `edgeResult` or `cornerResult`.
bool PointInTriangle(GamePosition p, const Triangle& t, bool edgeResult, bool cornerResult);
bool PointInTriangle(Fix32 x, Fix32 y, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, Fix32 x3, Fix32 y3, bool edgeResult,
                     bool cornerResult);
bool PointOnTriangle(Fix32 x, Fix32 y, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, Fix32 x3, Fix32 y3, bool cornerResult);
// Returns whether a point lies on a segment, within the rounding error of a multiplication. At the segment's ends,
// returns `endpointResult`.
bool PointOnSegment(Fix32 x, Fix32 y, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, bool endpointResult);

// These functions return whether a point is in a box that is given by two opposite corners, in any order. `Nonstrict`
// includes the edges.
bool PointInBoxNonstrict(Fix32 x, Fix32 y, Fix32 xmin, Fix32 ymin, Fix32 xmax, Fix32 ymax);
bool PointInBoxNonstrict(float x, float y, float xmin, float ymin, float xmax, float ymax);
bool PointInBoxStrict(Fix32 x, Fix32 y, Fix32 xmin, Fix32 ymin, Fix32 xmax, Fix32 ymax);
bool PointInBoxStrict(float x, float y, float xmin, float ymin, float xmax, float ymax);
bool PointInBox(Fix32 x, Fix32 y, Fix32 xmin, Fix32 ymin, Fix32 xmax, Fix32 ymax, bool edgeResult);
bool PointInBox(float x, float y, float xmin, float ymin, float xmax, float ymax, bool edgeResult);

// Boxes are given by their sides; the top has the smaller J. Boxes that only touch don't intersect.
constexpr bool AABBIntersection(Fix32 leftA, Fix32 rightA, Fix32 topA, Fix32 bottomA, Fix32 leftB, Fix32 rightB,
                                Fix32 topB, Fix32 bottomB) {
    return leftA < rightB && rightA > leftB && topA < bottomB && bottomA > topB;
}
bool CircleAABBIntersection(Fix32 circleX, Fix32 circleY, Fix32 radius, Fix32 left, Fix32 right, Fix32 top,
                            Fix32 bottom);
bool CircleSquaredAABBIntersection(Fix32 circleX, Fix32 circleY, Fix64 radiusSquared, Fix32 left, Fix32 right,
                                   Fix32 top, Fix32 bottom);

// Returns whether a corner of one triangle lies in the other. Triangles can also overlap without that, but this
// function and the next two then return false. Level generation relies on this.
bool TrianglesIntersect(const Triangle& t1, const Triangle& t2);
bool TriangleCircleIntersect(const Triangle& triangle, GamePosition center, Fix32 radius);
Fix32 TriangleCircleDist(const Triangle& triangle, GamePosition center);
bool CirclesIntersect(Fix32 r1, Fix32 x1, Fix32 y1, Fix32 r2, Fix32 x2, Fix32 y2);  // circles that touch do intersect

// Returns whether the two segments intersect. Always returns false for collinear segments.
bool SegmentsIntersect(GamePosition s1, GamePosition e1, GamePosition s2, GamePosition e2);
bool LinesIntersect(Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, Fix32 x3, Fix32 y3, Fix32 x4, Fix32 y4);
GamePosition LineLineIntersection(GamePosition a, GamePosition b, GamePosition c,
                                  GamePosition d);  // returns MaxValue if the lines are parallel

// Both wells are convex outlines with their corners listed clockwise, as seen on the screen.
bool WellWellIntersectionPartial(const std::vector<GamePosition>& a, const std::vector<GamePosition>& b);
bool WellWellIntersection(const std::vector<GamePosition>& a, const std::vector<GamePosition>& b, GamePosition apos,
                          GamePosition bpos);

}  // namespace Gushmere::Collision
