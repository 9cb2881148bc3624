/*
 * Turns the steps of a linear congruential generator into numbers within a range. A draw takes the
 * current seed, steps the generator, divides the old seed by Modulus and scales that fraction to
 * the bounds. Seed is the state shared by all draws, so adding, dropping or reordering a call
 * changes every later result.
 */
#include "core/maths/LCPrng.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {
// Widens before taking the absolute value, since that of the lowest int, 2147483648, doesn't fit
// in an int.
uint64_t Absolute(int value) { return static_cast<uint64_t>(std::abs(int64_t{value})); }
}  // namespace

// A modulus of 0 must skip the remainder, which would divide by zero. Otherwise the seed is
// reduced here, so that even the first fraction is below 1.
LCPrng::LCPrng(uint64_t multiplier, uint64_t increment, uint64_t modulus, uint64_t seed)
    : Multiplier(multiplier), Increment(increment), Modulus(modulus), Seed(modulus == 0 ? seed : seed % modulus) {
    if (modulus > static_cast<uint64_t>(std::numeric_limits<int>::max())) {
        throw std::invalid_argument("Modulus cannot be higher than int maxvalue");
    }
}

// Signs are dropped, not rejected: seed -5 with modulus 3 starts at 2.
LCPrng::LCPrng(int multiplier, int increment, int modulus, int seed)
    : Multiplier(Absolute(multiplier)),
      Increment(Absolute(increment)),
      Modulus(Absolute(modulus)),
      Seed(modulus == 0 ? Absolute(seed) : Absolute(seed) % Absolute(modulus)) {}

// The modulus is 2^24, so Next takes its masking branch, and FractionFloat can convert each
// reduced seed to float without rounding.
LCPrng LCPrng::GushmereClassic(uint64_t seed) {
    return {uint64_t{16598013}, uint64_t{12820163}, uint64_t{16777216}, seed};
}

// Doesn't reduce the seed; the next step does that.
void LCPrng::SetSeed(int seed) { Seed = Absolute(seed); }

uint64_t LCPrng::NextULong() {
    const uint64_t seed = Seed;
    Next();
    return seed;
}

Fix64 LCPrng::Fraction64(uint64_t seed) const { return Fix64(seed) / Fix64(Modulus); }
float LCPrng::FractionFloat(uint64_t seed) const { return static_cast<float>(seed) / static_cast<float>(Modulus); }

float LCPrng::Range(float lower, float upper) { return (upper - lower) * FractionFloat(NextULong()) + lower; }
Fix32 LCPrng::Range(Fix32 lower, Fix32 upper) { return TMath::Lerp(lower, upper, GetFix32()); }
Fix64 LCPrng::Range(Fix64 lower, Fix64 upper) { return TMath::Lerp(lower, upper, Fraction64(NextULong())); }
Fix32 LCPrng::GetFix32() { return Fix32(Fraction64(NextULong())); }

// Adding 1 to the floored upper bound gives the last number as large a share as the others. For 1
// to 3.7, last is 3, and a fraction of 0.5 gives 2.5 and so 2. If lower is above last, the final
// limit doesn't apply: 0 to -1 gives 0.
int LCPrng::IntRange(float lower, float upper) {
    const float last = std::floor(upper);
    const float drawn = ((last + 1.0f) - lower) * FractionFloat(NextULong()) + lower;
    const int result = TMath::FloorInt(drawn);
    // Rounding may raise the highest results to the next whole number, which is out of range.
    return lower <= last ? std::min(result, TMath::FloorInt(last)) : result;
}

int LCPrng::IntRange(Fix32 lower, Fix32 upper) { return Fix32::FloorToInt(Range(lower, Fix32::Floor(upper) + 1)); }

// Shifts and stretches random numbers so that the lowest becomes min and their mean becomes avg;
// single values can be far above avg. With min 10 and avg 40, draws of 0.2, 0.4 and 0.9 have the
// mean 0.5 and become 10, 30 and 80.
std::vector<float> LCPrng::DistributedArray(float min, float avg, int number) {
    std::vector<float> values(static_cast<size_t>(number));
    float lowest = 1.0f;
    float total = 0.0f;
    for (float& value : values) {
        value = Range(0.0f, 1.0f);
        lowest = std::min(lowest, value);
        total += value;
    }
    const float mean = total / static_cast<float>(number);
    for (float& value : values) value = (avg - min) * ((value - lowest) / (mean - lowest)) + min;
    return values;
}

namespace {
// The fixed-point counterpart, shared by Fix32 and Fix64. It needs two passes, because the lowest
// value and the mean are known only after the last draw.
template <class Number>
std::vector<Number> Distribute(LCPrng& random, Number min, Number avg, int number) {
    std::vector<Number> values(static_cast<size_t>(number));
    Number lowest = Number::One();
    Number total;
    for (Number& value : values) {
        value = random.Range(Number::Zero(), Number::One());
        lowest = TMath::Min(lowest, value);
        total += value;
    }
    const Number mean = total / number;
    for (Number& value : values) {
        // If all random numbers are equal, all values are set to the minimum.
        value = mean == lowest ? min : TMath::Lerp(min, avg, TMath::Fraction(value, lowest, mean));
    }
    return values;
}
}  // namespace

std::vector<Fix32> LCPrng::DistributedArray(Fix32 min, Fix32 avg, int number) {
    return Distribute(*this, min, avg, number);
}
std::vector<Fix64> LCPrng::DistributedArray(Fix64 min, Fix64 avg, int number) {
    return Distribute(*this, min, avg, number);
}

}  // namespace Gushmere
