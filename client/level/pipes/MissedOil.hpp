#pragma once
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Pipes drink at their ends only. Players who see oil on the way, or right beside the end, expect some nevertheless.
struct MissedOil {
    const Well* Of = nullptr;  // none: nothing that the player can see is missed
    bool IsBeside = false;     // the end lies just outside; else the pipe leads through
    explicit operator bool() const { return Of; }

    // Well by well, a pipe dug or planned.
    static MissedOil Find(LevelData& data, Well& well, GamePosition from, GamePosition to);
    // The first of all wells that no joint draws from.
    static MissedOil Find(LevelData& data, GamePosition from, GamePosition to);
};

bool HasJoint(const LevelData& data, int well);

}  // namespace Gushmere::Client
