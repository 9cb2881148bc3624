#pragma once
#include <cstdint>
#include <vector>

#include "core/level/Container.hpp"
#include "core/maths/GamePosition.hpp"

namespace Gushmere {

struct Elbow;
struct Pipe;

// Memory that the network's steps use again each tick, so that a settled level allocates nothing. It holds no state.
struct NetworkScratch {
    // What one elbow's pipes bring it and take from it in this tick.
    struct Traffic {
        Container Entering;
        Container Leaving;
    };
    std::vector<Traffic> ElbowTraffic;
    std::vector<Pipe*> CarryingPipes;
    std::vector<Container> TransferLimits;  // a tick, by pipe tier

    std::vector<uint8_t> WellSeen;
    std::vector<int> ElbowDistance;
    std::vector<uint8_t> WaterSource;
    std::vector<Elbow*> Frontier;
    std::vector<Elbow*> NextFrontier;

    std::vector<GamePosition> GrownCorners;
};

}  // namespace Gushmere
