/*
 * Implements the tool functions that need the level: a dowser's well and next stop, and a scanner
 * preview's bounds, radius, price and movement.
 */
#include "core/level/Tools.hpp"

#include <algorithm>

#include "core/level/Level.hpp"

namespace Gushmere {

Well* Dowser::TargetWell() const { return level->Data().Wells.Find(TargetWellIndex); }

void Dowser::NextWaypoint() {
    ++WaypointIndex;
    // Throws if WaitTimes has no entry for the new waypoint.
    CurrentTimer = WaitTimes.at(static_cast<size_t>(WaypointIndex));
}

bool ScannerGhost::InBounds() const { return Gushmere::InBounds(level->Config(), Position); }
Fix32 ScannerGhost::Radius() const { return ScannerTimeRadius(level->Config(), StillTime); }
Fix64 ScannerGhost::Price() const { return ScannerTimeCost(level->Config(), StillTime); }
void ScannerGhost::MoveTo(GamePosition position) {
    Position = {position.I, std::min(position.J, level->Data().CurrentGroundHeight)};
}

}  // namespace Gushmere
