/*
 * Turns scaled floating-point numbers into raw fixed-point values for any input, and writes
 * fixed-point numbers as decimal text.
 */
#include "core/maths/Fix.hpp"

#include <cmath>
#include <limits>

#include <fmt/format.h>

namespace Gushmere {

namespace Raw {
namespace {
template <class Int, class Real>
Int FromReal(Real scaled) {
    // The negated minimum is a power of two, which a float represents exactly, unlike the maximum.
    constexpr Real limit = -static_cast<Real>(std::numeric_limits<Int>::min());
    // NaN fails every comparison below and would reach the cast, which is undefined for it.
    if (std::isnan(scaled)) return 0;
    if (scaled == std::numeric_limits<Real>::infinity()) return std::numeric_limits<Int>::min();
    if (scaled >= limit) return std::numeric_limits<Int>::max();
    if (scaled < -limit) return std::numeric_limits<Int>::min();
    return static_cast<Int>(scaled);
}
}  // namespace
int32_t FromReal32(float scaled) { return FromReal<int32_t>(scaled); }
int32_t FromReal32(double scaled) { return FromReal<int32_t>(scaled); }
int64_t FromReal64(float scaled) { return FromReal<int64_t>(scaled); }
int64_t FromReal64(double scaled) { return FromReal<int64_t>(scaled); }
}  // namespace Raw

std::string Fix32::ToString() const { return fmt::format("{:.15g}", Double()); }
std::string Fix64::ToString() const { return fmt::format("{:.15g}", Double()); }

}  // namespace Gushmere
