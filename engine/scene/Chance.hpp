#pragma once
#include <cstdint>
#include <functional>

namespace Engine {

// Provides the seeds for the random generators of new scenes. If an app has no Chance, all its scenes have the same
// seed, so that scripted runs can be repeated.
struct Chance {
    std::function<uint64_t()> Draw;
};

}  // namespace Engine
