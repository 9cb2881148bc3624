#pragma once
#include <map>
#include <vector>

#include "base/Event.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Records events in the history of wells that can't be derived from their current state. It observes the level from the
// first tick, including the ticks that are simulated when a level is continued.
class WellHistory {
public:
    struct Past {
        bool HeldOil = false;  // whether the well contained oil when the level began
        Fix64 FirstGasStorage;
        std::vector<Pipe*> ThermalRing;  // the ring of pipes that makes the well grow; empty if there is none
    };

    void Follow(Level& level);  // observes this level and stops observing the previous one
    const Past& Of(const Well& well) { return wells[&well]; }

private:
    std::map<const Well*, Past> wells;
    Base::Subscriptions subscriptions;
};

}  // namespace Gushmere::Client
