#pragma once
#include <map>
#include <vector>

#include "base/Event.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// What has happened to a level's wells and can't be read from them. It looks on from the first tick, also while a level
// that was left is caught up with and nothing is on the screen yet.
class WellHistory {
public:
    struct Past {
        bool HeldOil = false;  // when the level began
        Fix64 FirstGasStorage;
        std::vector<Pipe*> ThermalRing;  // the closed pipes that make it grow by now; empty without
    };

    void Follow(Level& level);  // from now on, and no other
    const Past& Of(const Well& well) { return wells[&well]; }

private:
    std::map<const Well*, Past> wells;
    Base::Subscriptions subscriptions;
};

}  // namespace Gushmere::Client
