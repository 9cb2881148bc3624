#pragma once
#include <vector>

#include "core/level/Level.hpp"

namespace Gushmere::Client {

// At full speed a rig that runs over costs money before anybody can press. So time waits for the player there, until
// the rig is relieved or he holds anew: then he knows.
class SpillWatch {
public:
    bool Stops(const Level& land, bool isFlying);  // asked in each frame

private:
    bool wasFlying = false;
    std::vector<int> known;  // rigs that ran over when he began
};

}  // namespace Gushmere::Client
