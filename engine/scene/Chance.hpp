#pragma once
#include <cstdint>
#include <functional>

namespace Engine {

// A member of the app that says how each new scene's generator begins. Without it all begin the same, as scripted runs
// need it; the game brings real chance.
struct Chance {
    std::function<uint64_t()> Draw;
};

}  // namespace Engine
