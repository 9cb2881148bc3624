#pragma once
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// A pipe that the player thinks of: where it would end, what it would cost, and why it can't be built.
struct PipePlan {
    GamePosition End;         // an elbow's place if the finger is on one
    Elbow* Target = nullptr;  // that elbow
    int Price = 0;            // rounded up
    double RockCost = 0, WaterSavings = 0;
    const char* Refusal = nullptr;  // the key of the reason; null if it may be built
    const char* Remark = nullptr;   // the key of what he should know before he builds it
    bool IsInVain = false;          // he may expect what it won't bring
    bool MustWait = false;          // oil that it finds flows only when what lies before it is empty
    const Well* Reached = nullptr;  // in sight, and something is in it
    const Well* Missed = nullptr;   // of which the remark speaks

    static PipePlan Make(Level& level, Elbow& from, GamePosition finger);
};

}  // namespace Gushmere::Client
