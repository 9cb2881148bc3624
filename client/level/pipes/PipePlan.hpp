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

    static PipePlan Make(Level& level, Elbow& from, GamePosition finger);
};

}  // namespace Gushmere::Client
