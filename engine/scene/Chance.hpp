#pragma once
#include <cstdint>
#include <functional>

namespace Engine {

// A member of the app that provides the seed for each new scene's random generator. Without it, all scenes have the
// same seed, as scripted runs need. The real game uses unpredictable seeds.
struct Chance {
    std::function<uint64_t()> Draw;
};

}  // namespace Engine
