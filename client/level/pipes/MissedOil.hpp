#pragma once
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Detects oil that a pipe passes without extracting it. Pipes only extract oil at their ends, but players often expect
// them to extract it along the way as well.
struct MissedOil {
    const Well* Of = nullptr;  // the visible well that the pipe misses; null if there is none
    bool IsBeside = false;     // true if the pipe ends beside the well, false if it crosses the well
    explicit operator bool() const { return Of; }

    // Checks whether a pipe between these points misses the oil of this well. The pipe needn't exist yet.
    static MissedOil Find(LevelData& data, Well& well, GamePosition from, GamePosition to);
    // Returns the first well whose oil a pipe between these positions would pass without extracting it. Ignores wells
    // that already have a joint.
    static MissedOil Find(LevelData& data, GamePosition from, GamePosition to);
};

bool HasJoint(const LevelData& data, int well);

}  // namespace Gushmere::Client
