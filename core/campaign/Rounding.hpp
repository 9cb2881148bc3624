#pragma once
#include <cmath>
#include <cstdint>
#include <limits>

// Converts floating-point results to whole numbers, the same way on every machine. Values out of range become the
// nearest representable number.
namespace Gushmere::Campaign {

inline int TruncateToInt(double value) {
    if (std::isnan(value)) return 0;
    if (value >= std::numeric_limits<int32_t>::max()) return std::numeric_limits<int32_t>::max();
    if (value <= std::numeric_limits<int32_t>::min()) return std::numeric_limits<int32_t>::min();
    return static_cast<int>(value);
}

// Rounds halves to the nearest even number.
inline double RoundHalfEven(double value) {
    const double floor = std::floor(value);
    const double rest = value - floor;
    if (rest != 0.5) return rest < 0.5 ? floor : floor + 1;
    return std::fmod(floor, 2) == 0 ? floor : floor + 1;
}

}  // namespace Gushmere::Campaign
