#pragma once
#include <cstdint>
#include <vector>

#include "core/level/Container.hpp"
#include "core/level/ObjectList.hpp"
#include "core/maths/GamePosition.hpp"

namespace Gushmere {

struct Elbow;
struct Pipe;

// A list's objects in their order, without the wrecks that no tick looks at any more.
template <class T>
class Standing {
public:
    // Includes what was added since.
    const std::vector<T*>& In(ObjectList<T>& all) {
        for (; known < all.Count(); ++known) objects.push_back(&all[known]);
        return objects;
    }
    template <class Test>
    void Drop(Test isWreck) {
        std::erase_if(objects, [&](const T* object) { return isWreck(object); });
    }

private:
    std::vector<T*> objects;
    int known = 0;
};

// Memory that the network's steps use again each tick, so that a settled level allocates nothing. It holds no state.
struct NetworkScratch {
    Standing<Pipe> Pipes;
    Standing<Elbow> Elbows;
    std::vector<Elbow*> WellElbows;  // those of this tick, wrecks included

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
