#pragma once
#include <cstddef>
#include <cstdint>

namespace Engine {

// Random numbers for visual effects; the rules of the game have a separate generator. State can be saved and restored.
class Random {
public:
    explicit Random(uint64_t seed = 1) : State(seed) {}

    float Value() { return static_cast<float>(Next() >> 40) * 0x1p-24f; }  // returns a number from 0 to below 1
    float Range(float least, float most) { return least + (most - least) * Value(); }
    // Returns a number from `least` to below `end`, or `least` if that range is empty.
    int Range(int least, int end) {
        return end <= least ? least
                            : static_cast<int>(
                                  least + static_cast<int64_t>(Next() % static_cast<uint64_t>(int64_t{end} - least)));
    }
    bool Chance(float probability) { return Value() < probability; }
    template <class List>
    auto& Choose(List& list) {
        return list[static_cast<size_t>(Range(0, static_cast<int>(list.size())))];
    }

    uint64_t State;

private:
    uint64_t Next() {  // the splitmix64 algorithm
        uint64_t z = (State += 0x9E3779B97F4A7C15u);
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
        return z ^ (z >> 31);
    }
};

}  // namespace Engine
