#pragma once
#include <cstdint>
#include <iterator>
#include <type_traits>
#include <vector>

#include "core/maths/Fix.hpp"

namespace Gushmere {

// The random generator behind every decision of the rules. A draw computes its result from the current seed, then
// advances the seed by one step; Choose advances it by two. Replays depend on the order of draws.
class LCPrng {
public:
    uint64_t Multiplier = 0;
    uint64_t Increment = 0;
    uint64_t Modulus = 0;  // 0 means 2^64
    uint64_t Seed = 0;

    LCPrng() = default;
    LCPrng(uint64_t multiplier, uint64_t increment, uint64_t modulus, uint64_t seed);
    LCPrng(int multiplier, int increment, int modulus, int seed);
    static LCPrng GushmereClassic(uint64_t seed);
    static LCPrng GushmereClassic(int seed) { return GushmereClassic(static_cast<uint64_t>(int64_t{seed})); }

    friend bool operator==(const LCPrng&, const LCPrng&) = default;
    GUSHMERE_SHOW(Multiplier, Increment, Modulus, Seed)

    void Next() {
        Seed = Multiplier * Seed + Increment;
        if ((Modulus & (Modulus - 1)) == 0) {
            Seed &= Modulus - 1;  // the same as Seed % Modulus for powers of two; 0 keeps all 64 bits
        } else {
            Seed %= Modulus;
        }
    }
    void SetSeed(int seed);  // a negative seed counts as its absolute value

    uint64_t NextULong();
    float Range(float lower, float upper);
    float Range(float upper) { return Range(0.0f, upper); }
    Fix32 Range(Fix32 lower, Fix32 upper);
    Fix32 Range(Fix32 upper) { return Range(Fix32::Zero(), upper); }
    Fix64 Range(Fix64 lower, Fix64 upper);
    Fix32 GetFix32();
    int IntRange(float lower, float upper);  // both bounds are included
    int IntRange(Fix32 lower, Fix32 upper);

    std::vector<float> DistributedArray(float min, float avg, int number);
    std::vector<Fix32> DistributedArray(Fix32 min, Fix32 avg, int number);
    std::vector<Fix64> DistributedArray(Fix64 min, Fix64 avg, int number);

    // Returns a random entry, or a default T if the container is empty. Can't be exchanged for ChooseFromArray: it
    // draws different random numbers, so levels and campaigns would change.
    template <class T>
    T ChooseFromList(const std::vector<T>& list) {
        if (list.empty()) return T{};
        const int index = IntRange(Fix32::Zero(), Fix32(static_cast<int>(list.size()) - 1));
        Next();
        return list[Within(index, list.size())];
    }
    template <class Array>
    auto ChooseFromArray(const Array& array) -> std::decay_t<decltype(array[0])> {
        if (std::size(array) == 0) return {};
        const int index = IntRange(0.0f, static_cast<float>(std::size(array) - 1));
        Next();
        return array[Within(index, std::size(array))];
    }

private:
    // Limits the index to the container's size. A seed that was set by hand can be so large that the first random
    // number is above 1.
    static size_t Within(int index, size_t count) {
        return index < 0 ? 0 : static_cast<size_t>(index) < count ? static_cast<size_t>(index) : count - 1;
    }
    Fix64 Fraction64(uint64_t seed) const;
    float FractionFloat(uint64_t seed) const;
};

}  // namespace Gushmere
