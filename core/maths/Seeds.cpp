/*
 * Derives starting seeds in two ways: MixSeed hashes its arguments into one, while SpreadSeeds
 * cuts a generator's cycle into equal stretches and picks a start in each.
 */
#include "core/maths/Seeds.hpp"

#include <algorithm>

#include "core/maths/LCPrng.hpp"

namespace Gushmere {
namespace {

// Has the same effect as calling Next `steps` times, but in logarithmic time: several steps combine into a single
// multiplication and addition.
void Skip(LCPrng& random, uint64_t steps) {
    // leap makes 1, 2, 4... steps at once, and the binary digits of steps select which leaps to
    // apply: 5 steps are 1 + 4.
    for (LCPrng leap = random; steps > 0; steps /= 2) {
        const auto from = [&leap](uint64_t seed) {
            leap.Seed = seed;
            leap.Next();
            return leap.Seed;
        };
        if (steps % 2 == 1) random.Seed = from(random.Seed);
        // Must come before the multiplier is squared, as it needs the old one. Multiplier 5 and
        // increment 3 modulo 16 become 9 and 2.
        leap.Increment = from(leap.Increment);
        leap.Multiplier = leap.Multiplier * leap.Multiplier % leap.Modulus;
    }
}

}  // namespace

// Each step is reversible, so different numbers never give the same result.
uint64_t Scramble(uint64_t number) {
    number += 0x9e3779b97f4a7c15;
    number = (number ^ (number >> 30)) * 0xbf58476d1ce4e5b9;
    number = (number ^ (number >> 27)) * 0x94d049bb133111eb;
    return number ^ (number >> 31);
}

uint64_t MixSeed(SeedPurpose purpose, uint64_t owner, uint64_t which) {
    return Scramble(Scramble(Scramble(static_cast<uint64_t>(purpose)) ^ owner) ^ which) >> 33;
}

std::vector<uint64_t> SpreadSeeds(size_t count, const SeedSource& draw) {
    LCPrng random = LCPrng::GushmereClassic(draw());
    const uint64_t room = random.Modulus / std::max<size_t>(1, count);
    std::vector<uint64_t> seeds;
    for (size_t i = 0; i < count; ++i) {
        LCPrng own = random;
        // Starting in the first half of a stretch leaves at least the other half before the next
        // seed's stretch.
        Skip(own, draw() % std::max<uint64_t>(1, room / 2));
        seeds.push_back(own.Seed);
        Skip(random, room);
    }
    return seeds;
}

}  // namespace Gushmere
