/*
 * Tests wells for overlap with other wells, by their outlines, and with pipes, by looking for
 * corners across the pipe's line.
 */
#include "core/level/WellCollision.hpp"

#include <algorithm>

#include "core/level/Network.hpp"
#include "core/maths/Collision.hpp"

namespace Gushmere::Collision {

bool WellWellIntersection(const Well& a, const Well& b) {
    return WellWellIntersection(a.Corners, b.Corners, a.Position, b.Position);
}

bool WellPipeIntersect(const Well& well, const Pipe& pipe) {
    const GamePosition start = pipe.StartElbow().Position;
    const auto side = [&](GamePosition point) {
        return Fix32::Sign(GamePosition::Dot(pipe.perpendicualarDirection, point - start));
    };
    const int middle = side(well.Position);
    return std::any_of(well.Corners.begin(), well.Corners.end(), [&](GamePosition corner) {
        // A corner exactly on the line has side 0, so it differs from a middle beside the line.
        if (side(corner) == middle) return false;
        const Fix32 along = GamePosition::Dot(pipe.direction, corner - start);
        // Corners that cross the line before the pipe's start or beyond its end don't count.
        return along > Fix32::Zero() && along < pipe.Length;
    });
}

}  // namespace Gushmere::Collision
