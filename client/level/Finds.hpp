#pragma once
#include <functional>
#include <optional>
#include <string>

#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Oil that the player has discovered, but that no pipe has reached yet.
struct Find {
    const Well* Oil;
    Fix32 Mark;  // the mark's horizontal position: at the dowser, or above visible oil
};
std::optional<Find> FindNearest(const Level& level, Fix32 i);
// Returns whether pipes can already reach this well. Deeper ground opens in the course of the year.
bool IsInOpenGround(const Level& level, const Well& well);
// Returns a good position for a rig, based on what the player can know: above the highest discovered oil that pipes can
// already reach. Empty if there is none.
std::optional<Fix32> FindOilSpot(const Level& level);

// Returns the reason why a dowser has found nothing. Dowsers skip wells that are too deep for them or that another one
// has already found.
std::string ExplainNoFind(const Level& level);

// Returns whether no further dowser can find oil, because one of them has already found nothing.
bool IsSearchFutile(const Level& level);

// Returns the free position nearest to `wanted`, or nothing if there is none within `farthest`. Positions with `margin`
// free on both sides are preferred.
std::optional<Fix32> FindRoom(Fix32 wanted, Fix32 farthest, const std::function<bool(Fix32)>& fits,
                              Fix32 margin = Fix32::Zero());

// Returns whether a building at this position would leave no room for a rig above discovered oil.
bool BlocksFind(const Level& level, Fix32 i, Fix32 halfWidth);
// Returns the discovered oil to which the player can drill from this rig: the nearest, unless it is far away.
std::optional<Find> GetFindOfRig(const Level& level, const Rig& rig);

}  // namespace Gushmere::Client
