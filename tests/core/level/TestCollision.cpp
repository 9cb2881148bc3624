/*
 * Checks the geometric tests on points, boxes, circles, triangles, segments and outlines, mainly
 * where shapes just touch. Whether touching counts differs from function to function, and these
 * cases record the answer for each. The shapes are small enough to verify by hand, and the
 * functions are called directly, without a level.
 */
#include "core/maths/Collision.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;

namespace {
const Triangle corner = {{0, 0}, {2, 0}, {0, 2}};
// The same triangle with its corners in the opposite order, because the result must not depend on
// the direction of the outline.
const Triangle mirrored = {{0, 0}, {0, 2}, {2, 0}};
const Fix32 zero = Fix32::Zero();
const Fix32 one = Fix32::One();
const Fix32 half = Fix32::Half();

std::vector<GamePosition> Square(Fix32 left, Fix32 top) {
    return {{left, top}, {left + 10, top}, {left + 10, top + 10}, {left, top + 10}};
}
}  // namespace

TEST_CASE("Points on edges and corners of a triangle only count if the caller asks for them") {
    for (const Triangle& triangle : {corner, mirrored}) {
        CHECK(Collision::PointInTriangle({half, half}, triangle));
        CHECK_FALSE(Collision::PointInTriangle({1, 0}, triangle));
        CHECK_FALSE(Collision::PointInTriangle({2, 2}, triangle));
        // The first flag includes the edges and the second the corners. They are independent: a
        // corner isn't accepted as a point of an edge.
        CHECK(Collision::PointInTriangle({1, 0}, triangle, true, false));
        CHECK_FALSE(Collision::PointInTriangle({1, 0}, triangle, false, true));
        CHECK(Collision::PointInTriangle({0, 0}, triangle, false, true));
        CHECK_FALSE(Collision::PointInTriangle({0, 0}, triangle, true, false));
    }
    CHECK(Collision::PointOnSegment(one, one, zero, zero, Fix32(2), Fix32(2), false));
    // The point (3, 3) is on the same line, but beyond the end of the segment.
    CHECK_FALSE(Collision::PointOnSegment(Fix32(3), Fix32(3), zero, zero, Fix32(2), Fix32(2), true));
}

TEST_CASE("Boxes and circles") {
    CHECK(Collision::PointInBoxNonstrict(one, one, one, one, zero, zero));
    CHECK_FALSE(Collision::PointInBoxStrict(one, one, one, one, zero, zero));
    // Boxes are given as left, right, top and bottom. Here they share the edge at x = 1, which
    // doesn't count as an overlap.
    CHECK_FALSE(Collision::AABBIntersection(zero, one, zero, one, one, Fix32(2), zero, one));
    CHECK(Collision::AABBIntersection(zero, one, zero, one, half, Fix32(2), zero, one));
    // The centre is exactly one radius away from the box, which isn't enough. Two circles that
    // touch, as in the last check, do intersect.
    CHECK_FALSE(Collision::CircleAABBIntersection(Fix32(2), half, one, zero, one, zero, one));
    CHECK(Collision::CircleAABBIntersection(Fix32(2), half, Fix32(1.01), zero, one, zero, one));
    CHECK(Collision::CirclesIntersect(one, zero, zero, one, Fix32(2), zero));
}

TEST_CASE("Triangles intersect if their corners indicate it") {
    const Triangle up = {{0, -2}, {2, 1}, {-2, 1}};
    const Triangle down = {{0, 2}, {-2, -1}, {2, -1}};
    // TrianglesIntersect misses this overlap, because no corner lies inside the other triangle.
    CHECK_FALSE(Collision::TrianglesIntersect(up, down));
    CHECK(Collision::TrianglesIntersect(corner, {{half, half}, {9, 9}, {8, 9}}));
    const Triangle wide = {{-100, 0}, {100, 0}, {0, 100}};
    // The distance is measured to the corners. From (0, -10) to (100, 0) it is about 100.5,
    // although the edge is 10 away, so a radius of 20 doesn't reach. A centre inside the triangle
    // gives zero.
    CHECK(Collision::TriangleCircleDist(wide, {0, -10}) > 99);
    CHECK(Collision::TriangleCircleDist(wide, {0, 10}) == 0);
    CHECK_FALSE(Collision::TriangleCircleIntersect(wide, {0, -10}, Fix32(20)));
}

TEST_CASE("Segments and lines") {
    const struct {
        GamePosition S1, E1, S2, E2;
        bool Meet;
    } cases[] = {
        {{0, 0}, {2, 0}, {1, -1}, {1, 1}, true}, {{0, 0}, {2, 0}, {1, 0}, {1, 1}, true},
        {{0, 0}, {2, 0}, {1, 0}, {3, 0}, false}, {{0, 0}, {2, 0}, {3, -1}, {3, 1}, false},
        {{0, 0}, {2, 2}, {2, 2}, {4, 0}, true},  {{-400, 0}, {400, 300}, {-400, 1}, {400, 301}, false},
    };
    // Touching with an end counts, while overlapping on the same line doesn't. The long parallel
    // segments lead to products such as 800 * 300 = 240000, which exceed a Fix32.
    for (const auto& [s1, e1, s2, e2, meet] : cases) {
        CHECK(Collision::SegmentsIntersect(s1, e1, s2, e2) == meet);
        CHECK(Collision::SegmentsIntersect(s2, e2, s1, e1) == meet);
    }
    // Lines have no ends: the second pair of points starts at y = 2, but its line still meets the
    // first at y = 0. Parallel lines return the maximum value as a marker.
    CHECK(Collision::LineLineIntersection({0, 0}, {5, 0}, {1, 2}, {1, 9}) == GamePosition(1, 0));
    CHECK(Collision::LineLineIntersection({0, 0}, {5, 0}, {0, 1}, {5, 1}).I == Fix32::MaxValue());
}

TEST_CASE("Outlines with a common edge don't intersect, but do with the smallest overlap") {
    const auto meet = [](Fix32 left) {
        // The last two arguments are the centres of the squares, which are ten units wide.
        return Collision::WellWellIntersection(Square(zero, zero), Square(left, zero), {5, 5}, {left + 5, Fix32(5)});
    };
    CHECK_FALSE(meet(Fix32(10)));
    CHECK(meet(Fix32(10) - Fix32::FromRaw(100)));
    CHECK_FALSE(meet(Fix32(30)));
}
