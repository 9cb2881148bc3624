#pragma once
#include <cstdint>
#include <functional>

namespace Engine {

// A member of the app that seeds the random generator of each new scene. Without it all scenes start with the same
// seed, as scripted runs need. The game sets a source of real randomness.
struct Chance {
    std::function<uint64_t()> Draw;
};

}  // namespace Engine
