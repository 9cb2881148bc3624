#pragma once
#include <functional>
#include <optional>
#include <string>

#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Oil that the player knows of, and that no pipe has reached: a dowser stands above it, or it can be seen.
struct Find {
    const Well* Oil;
    Fix32 Mark;  // where it is looked for
};
std::optional<Find> FindNearest(const Level& level, Fix32 i);

// What is true when a dowser goes away without a find. He leaves out what is too deep for him, and what another has
// found already.
std::string ExplainNoFind(const Level& level);

// Where something finds room, nearest to that place; nothing beyond `farthest`. A place that leaves `margin` free at
// both sides comes first.
std::optional<Fix32> FindRoom(Fix32 wanted, Fix32 farthest, const std::function<bool(Fix32)>& fits,
                              Fix32 margin = Fix32::Zero());

// Where a rig stands that is held there: just there, or, if something stands in the way of a find, beside it, where no
// pipe crosses the way to the oil. None if there is no such place.
std::optional<Fix32> FindRigSite(const Level& level, Fix32 i);
// A building there would stand where the rig of a find belongs.
bool BlocksFind(const Level& level, Fix32 i, Fix32 halfWidth);
// The find that a rig without a pipe was built for: it stands there, or as near as it could. Each find belongs to one
// rig, the nearest. Of several right below it, an open one comes first.
std::optional<Find> FindOf(const Level& level, const Rig& rig);
// Something kept it from standing there: a pipe straight down would miss the oil.
bool StandsAside(const Level& level, const Rig& rig, const Find& find);

}  // namespace Gushmere::Client
