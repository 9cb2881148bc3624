#pragma once

namespace Gushmere {
struct Pipe;
struct Well;
}  // namespace Gushmere

// What touches what below ground; shapes by themselves are in core/maths/Collision.hpp.
namespace Gushmere::Collision {

bool WellWellIntersection(const Well& a, const Well& b);
bool WellPipeIntersect(const Well& well, const Pipe& pipe);

}  // namespace Gushmere::Collision
