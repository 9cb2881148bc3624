/*
 * Implements the intersection tests that aren't constexpr, from points in simple shapes up to the
 * outlines of wells. The larger tests are built from the smaller ones: triangles are compared
 * corner by corner, and wells first by a cheap projection and then edge by edge. Comparisons of
 * squared distances spare a square root, and which comparisons are strict decides whether shapes
 * that merely touch count.
 */
#include "core/maths/Collision.hpp"

#include <algorithm>

#include "core/maths/TMath.hpp"

namespace Gushmere::Collision {

bool PointOnSegment(Fix32 x, Fix32 y, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, bool endpointResult) {
    if ((x == x1 && y == y1) || (x == x2 && y == y2)) return endpointResult;
    if (x1 == x2 && y1 == y2) return false;
    // The comparison below also holds for points on the segment's extension, so the box has to
    // exclude them first.
    if (!PointInBoxNonstrict(x, y, x1, y1, x2, y2)) return false;
    // Compares the slopes without dividing. For the segment from (0, 0) to (4, 2), the point (2,
    // 1) gives 1 * 4 == 2 * 2.
    return (y - y1) * (x2 - x1) == (y2 - y1) * (x - x1);
}

bool PointOnTriangle(Fix32 x, Fix32 y, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, Fix32 x3, Fix32 y3, bool cornerResult) {
    if ((x == x1 && y == y1) || (x == x2 && y == y2) || (x == x3 && y == y3)) return cornerResult;
    return PointOnSegment(x, y, x1, y1, x2, y2, cornerResult) || PointOnSegment(x, y, x2, y2, x3, y3, cornerResult) ||
           PointOnSegment(x, y, x3, y3, x1, y1, cornerResult);
}

bool PointInTriangle(Fix32 x, Fix32 y, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, Fix32 x3, Fix32 y3, bool edgeResult,
                     bool cornerResult) {
    if ((x == x1 && y == y1) || (x == x2 && y == y2) || (x == x3 && y == y3)) return cornerResult;
    // Corners are already dealt with, so the last argument has no effect here. If `edgeResult` is
    // false, the strict test below rejects points on edges, because their sign for that edge is 0.
    if (edgeResult && PointOnTriangle(x, y, x1, y1, x2, y2, x3, y3, false)) return true;
    return PointInTriangle(x, y, x1, y1, x2, y2, x3, y3);
}

bool PointInTriangle(GamePosition p, const Triangle& t, bool edgeResult, bool cornerResult) {
    return PointInTriangle(p.I, p.J, t.P1.I, t.P1.J, t.P2.I, t.P2.J, t.P3.I, t.P3.J, edgeResult, cornerResult);
}

namespace {
template <class Number>
bool InBox(Number x, Number y, Number x1, Number y1, Number x2, Number y2, bool edges) {
    // Sorts the two bounds first, so the corners may come in any order: the bounds 5 and 1 become
    // 1 to 5.
    const auto between = [edges](Number value, Number a, Number b) {
        const Number low = std::min(a, b);
        const Number high = std::max(a, b);
        return edges ? low <= value && value <= high : low < value && value < high;
    };
    return between(x, x1, x2) && between(y, y1, y2);
}
}  // namespace

bool PointInBoxNonstrict(Fix32 x, Fix32 y, Fix32 xmin, Fix32 ymin, Fix32 xmax, Fix32 ymax) {
    return InBox(x, y, xmin, ymin, xmax, ymax, true);
}
bool PointInBoxNonstrict(float x, float y, float xmin, float ymin, float xmax, float ymax) {
    return InBox(x, y, xmin, ymin, xmax, ymax, true);
}
bool PointInBoxStrict(Fix32 x, Fix32 y, Fix32 xmin, Fix32 ymin, Fix32 xmax, Fix32 ymax) {
    return InBox(x, y, xmin, ymin, xmax, ymax, false);
}
bool PointInBoxStrict(float x, float y, float xmin, float ymin, float xmax, float ymax) {
    return InBox(x, y, xmin, ymin, xmax, ymax, false);
}
bool PointInBox(Fix32 x, Fix32 y, Fix32 xmin, Fix32 ymin, Fix32 xmax, Fix32 ymax, bool edgeResult) {
    return InBox(x, y, xmin, ymin, xmax, ymax, edgeResult);
}
bool PointInBox(float x, float y, float xmin, float ymin, float xmax, float ymax, bool edgeResult) {
    return InBox(x, y, xmin, ymin, xmax, ymax, edgeResult);
}

bool CircleSquaredAABBIntersection(Fix32 circleX, Fix32 circleY, Fix64 radiusSquared, Fix32 left, Fix32 right,
                                   Fix32 top, Fix32 bottom) {
    // Clamping the center to the box gives the box's nearest point, which is the center itself if
    // it lies inside. For the center (0, 0) and a box from (3, 4) to (5, 6), that is (3, 4) with
    // the squared distance 25. A radius of 5 then only touches the box and gives false.
    const GamePosition nearest = {TMath::Clamp(circleX, left, right), TMath::Clamp(circleY, top, bottom)};
    return nearest.DistanceToSquared({circleX, circleY}) < radiusSquared;
}
bool CircleAABBIntersection(Fix32 circleX, Fix32 circleY, Fix32 radius, Fix32 left, Fix32 right, Fix32 top,
                            Fix32 bottom) {
    // The square is computed as a Fix64 because a radius of 182 already gives 33124, which a Fix32
    // can't hold.
    return CircleSquaredAABBIntersection(circleX, circleY, Fix32::Mul64(radius, radius), left, right, top, bottom);
}

bool TrianglesIntersect(const Triangle& t1, const Triangle& t2) {
    return PointInTriangle(t1.P1, t2) || PointInTriangle(t1.P2, t2) || PointInTriangle(t1.P3, t2) ||
           PointInTriangle(t2.P1, t1) || PointInTriangle(t2.P2, t1) || PointInTriangle(t2.P3, t1);
}

namespace {
// Measures to the corners, not to the edges. For the corners (0, 0), (10, 0) and (0, 10) and the
// center (5, -1), the result is 26, although an edge is just 1 away.
Fix64 NearestCornerSquared(const Triangle& triangle, GamePosition center) {
    return std::min({center.DistanceToSquared(triangle.P1), center.DistanceToSquared(triangle.P2),
                     center.DistanceToSquared(triangle.P3)});
}
}  // namespace

bool TriangleCircleIntersect(const Triangle& triangle, GamePosition center, Fix32 radius) {
    return PointInTriangle(center, triangle, false, false) ||
           NearestCornerSquared(triangle, center) < Fix32::Mul64(radius, radius);
}

Fix32 TriangleCircleDist(const Triangle& triangle, GamePosition center) {
    if (PointInTriangle(center, triangle, false, false)) return Fix32::Zero();
    return Fix64::Sqrt32(NearestCornerSquared(triangle, center));
}

bool CirclesIntersect(Fix32 r1, Fix32 x1, Fix32 y1, Fix32 r2, Fix32 x2, Fix32 y2) {
    return TMath::DistanceSquaredF32(x1, y1, x2, y2) <= (r1 + r2) * (r1 + r2);
}

// Each segment must have its ends on different sides of the other's line. An end that lies on the
// other segment has side 0 and thus counts as crossing; for collinear segments all sides are 0, so
// nothing differs.
bool SegmentsIntersect(GamePosition s1, GamePosition e1, GamePosition s2, GamePosition e2) {
    const auto side = [](GamePosition start, GamePosition end, GamePosition point) {
        const GamePosition normal = {end.J - start.J, start.I - end.I};
        return Fix64::Sign(GamePosition::Dot64(normal, point - start));
    };
    return side(s1, e1, s2) != side(s1, e1, e2) && side(s2, e2, s1) != side(s2, e2, e1);
}

bool LinesIntersect(Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2, Fix32 x3, Fix32 y3, Fix32 x4, Fix32 y4) {
    // Treats the arguments as endless lines and checks that their directions aren't parallel.
    // Lines that coincide also give false.
    return (x1 - x2) * (y3 - y4) - (y1 - y2) * (x3 - x4) != Fix32::Zero();
}

GamePosition LineLineIntersection(GamePosition a, GamePosition b, GamePosition c, GamePosition d) {
    // Describes a line as all points with i * I + j * J = sum.
    const auto line = [](GamePosition from, GamePosition to, Fix64& i, Fix64& j, Fix64& sum) {
        i = Fix64(to.J) - Fix64(from.J);
        j = Fix64(from.I) - Fix64(to.I);
        sum = i * Fix64(from.I) + j * Fix64(from.J);
    };
    Fix64 a1, b1, c1, a2, b2, c2;
    line(a, b, a1, b1, c1);
    line(c, d, a2, b2, c2);
    const Fix64 determinant = a1 * b2 - a2 * b1;
    if (determinant == Fix64::Zero()) return {Fix32::MaxValue(), Fix32::MaxValue()};
    // Solves both line equations by Cramer's rule. The lines (0, 0) to (4, 4) and (0, 4) to (4, 0)
    // have the determinant -32 and meet at (-64 / -32, -64 / -32), which is (2, 2).
    return {Fix32((b2 * c1 - b1 * c2) / determinant), Fix32((a1 * c2 - a2 * c1) / determinant)};
}

bool WellWellIntersectionPartial(const std::vector<GamePosition>& a, const std::vector<GamePosition>& b) {
    for (size_t i = 0; i < b.size(); ++i) {
        const GamePosition corner = b[i];
        const GamePosition edge = b[i + 1 < b.size() ? i + 1 : 0] - corner;
        // Points out of the outline only if the corners are clockwise on the screen, where J grows
        // downwards: a top edge (1, 0) gives (0, -1), which is up.
        const GamePosition outwards = {edge.J, -edge.I};
        const bool reachesIn = std::any_of(a.begin(), a.end(), [&](GamePosition other) {
            return GamePosition::Dot(outwards, other - corner) < Fix32::Zero();
        });
        // All of `a` lies on or beyond this edge's line, so the edge separates the two outlines.
        if (!reachesIn) return false;
    }
    return true;
}

bool WellWellIntersection(const std::vector<GamePosition>& a, const std::vector<GamePosition>& b, GamePosition apos,
                          GamePosition bpos) {
    const GamePosition axis = bpos - apos;
    Fix32 farthestOfA = Fix32::MinValue();
    Fix32 nearestOfB = Fix32::MaxValue();
    for (const GamePosition corner : a) farthestOfA = std::max(farthestOfA, GamePosition::Dot(axis, corner - apos));
    for (const GamePosition corner : b) nearestOfB = std::min(nearestOfB, GamePosition::Dot(axis, corner - apos));
    // Along the line between the two positions, `a` ends before `b` begins, so the edge tests can
    // be skipped. If both positions are equal, all projections are 0 and the edge tests decide.
    if (farthestOfA < nearestOfB) return false;
    // Each call tries just the edges of its second argument, and the separating edge may belong to
    // either well.
    return WellWellIntersectionPartial(a, b) && WellWellIntersectionPartial(b, a);
}

}  // namespace Gushmere::Collision
