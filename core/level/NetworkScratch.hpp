#pragma once
#include <cstdint>
#include <vector>

#include "core/level/Container.hpp"
#include "core/level/ObjectList.hpp"
#include "core/maths/GamePosition.hpp"

namespace Gushmere {

struct Elbow;
struct Pipe;

// Lists the objects of an ObjectList that still affect the level, in the same order. Removed objects are left out.
template <class T>
class Standing {
public:
    // Returns the objects, including those that were added to `all` since the last call.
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

// Memory that is reused, so that a tick needs no allocations. Pipes, Elbows, WellElbows and TransferLimits must survive
// from tick to tick.
struct NetworkScratch {
    Standing<Pipe> Pipes;
    Standing<Elbow> Elbows;
    std::vector<Elbow*> WellElbows;  // joints on wells in this tick, including removed ones

    // The total amounts that enter and leave a joint through its pipes in this tick.
    struct Traffic {
        Container Entering;
        Container Leaving;
    };
    std::vector<Traffic> ElbowTraffic;
    std::vector<Pipe*> CarryingPipes;
    std::vector<Container> TransferLimits;  // the limit per tick, indexed by the pipe's tier

    std::vector<uint8_t> WellSeen;
    std::vector<int> ElbowDistance;
    std::vector<uint8_t> WaterSource;
    std::vector<Elbow*> Frontier;
    std::vector<Elbow*> NextFrontier;

    std::vector<GamePosition> GrownCorners;
};

}  // namespace Gushmere
