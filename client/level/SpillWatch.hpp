#pragma once
#include <vector>

#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Returns the fine for all oil spilt so far, in whole money. Its total is due at the end of the year.
double GetSpillageFine(const Level& land);

// Suspends fast-forwarding when a rig overflows, because the player couldn't react in time. It continues when the rig
// has room again, or when the player presses the button again and thereby accepts the spill.
class SpillWatch {
public:
    bool SuspendsFastForward(const Level& land,
                             bool isSpeedUpHeld);  // returns whether to suspend fast-forwarding; call it in each frame

private:
    bool wasSpeedUpHeld = false;
    std::vector<int> known;  // the rigs that were overflowing when the player began to fast-forward
};

}  // namespace Gushmere::Client
