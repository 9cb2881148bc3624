#pragma once
#include <cstdint>

namespace Base {

using RandomSource = uint64_t (*)();

// Returns unpredictable random bits from the system, for example for the seed of a new campaign.
uint64_t RandomBits();
inline int RandomBelow(int end) { return static_cast<int>(RandomBits() % static_cast<uint64_t>(end)); }

// Replaces the system's random bits with another source, on all threads. For tests that need reproducible results.
void SetRandomSource(RandomSource source);

}  // namespace Base
