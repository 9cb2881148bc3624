#pragma once
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// A pipe that the player is planning: its end, its price, and the reason if it can't be built.
struct PipePlan {
    GamePosition End;         // where the pipe ends: at the pointer, or at a joint near it
    Elbow* Target = nullptr;  // the joint near the pointer, or null
    int Price = 0;            // rounded up
    double RockCost = 0, WaterSavings = 0;
    const char* Refusal = nullptr;  // the key of the reason why the pipe can't be built; null if it can
    const char* Remark = nullptr;   // the key of a warning; null if there is none
    bool IsUseless = false;         // whether the pipe is probably a mistake, because it would deliver nothing
    bool MustWait = false;          // the pipe brings no oil until the well at its start is empty
    const Well* Reached = nullptr;  // the visible well that the pipe reaches; null if none, or if it is empty
    const Well* Missed = nullptr;   // the well whose oil the pipe misses; null if there is none

    static PipePlan Make(Level& level, Elbow& from, GamePosition finger);
};

// Returns whether a straight pipe from this joint to the middle of the well can be built and meets neither rock nor
// lava, not even where the ground is still hidden.
bool HasFreeWay(Level& level, Elbow& from, const Well& well);

}  // namespace Gushmere::Client
