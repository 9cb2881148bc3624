#pragma once
#include <cstdint>
#include <vector>

#include "core/level/Container.hpp"
#include "core/level/ObjectList.hpp"
#include "core/maths/GamePosition.hpp"

namespace Gushmere {

struct Elbow;
struct Pipe;

// A list's objects in their order, without removed ones that have no more effect.
template <class T>
class Standing {
public:
    // Includes objects that were added since the last call.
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

// Memory that is reused in each tick, so that a tick needs no allocations. It contains no state.
struct NetworkScratch {
    Standing<Pipe> Pipes;
    Standing<Elbow> Elbows;
    std::vector<Elbow*> WellElbows;  // valid for this tick only; includes removed ones

    // The total amounts that a joint's pipes bring and take away in this tick.
    struct Traffic {
        Container Entering;
        Container Leaving;
    };
    std::vector<Traffic> ElbowTraffic;
    std::vector<Pipe*> CarryingPipes;
    std::vector<Container> TransferLimits;  // per tick, indexed by the pipe's tier

    std::vector<uint8_t> WellSeen;
    std::vector<int> ElbowDistance;
    std::vector<uint8_t> WaterSource;
    std::vector<Elbow*> Frontier;
    std::vector<Elbow*> NextFrontier;

    std::vector<GamePosition> GrownCorners;
};

}  // namespace Gushmere
