#pragma once
#include <vector>

#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Suspends fast-forwarding when a rig overflows, because the player couldn't react in time. It continues when the rig
// has been emptied, or when the player presses the button again and thereby accepts the spill.
class SpillWatch {
public:
    bool SuspendsFastForward(const Level& land,
                             bool isSpeedUpHeld);  // returns whether to suspend fast-forwarding; call it in each frame

private:
    bool wasSpeedUpHeld = false;
    std::vector<int> known;  // the rigs that were overflowing when the player began to fast-forward
};

}  // namespace Gushmere::Client
