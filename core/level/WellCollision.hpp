#pragma once

namespace Gushmere {
struct Pipe;
struct Well;
}  // namespace Gushmere

// Intersection tests for wells, rocks and pipes. Tests for plain shapes are in core/maths/Collision.hpp.
namespace Gushmere::Collision {

bool WellWellIntersection(const Well& a, const Well& b);
bool WellPipeIntersect(const Well& well, const Pipe& pipe);

}  // namespace Gushmere::Collision
