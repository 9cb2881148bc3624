#include <bit>

#include "core/maths/Fix.hpp"
#include "core/maths/Wide.hpp"

// Roots, sines, arc tangents and powers in integer arithmetic, with the same results on every machine. Roots are
// rounded down, all other results to the nearest value, with ties rounded up.
namespace Gushmere {

namespace {

using Exact::Int128;
using Exact::MulHigh;
using Exact::UInt128;
using Exact::Wide;

constexpr uint64_t SlowRoot(UInt128 square) {
    uint64_t root = 0;
    for (uint64_t bit = uint64_t{1} << 63; bit != 0; bit >>= 1) {
        if (UInt128{root | bit} * (root | bit) <= square) root |= bit;
    }
    return root;
}

// --- Square root: a table gives 1 / root to 19 bits, one step of Newton's method doubles the number of exact bits, and
// a comparison corrects the last one.

struct InverseRoot {
    // The inverse root with 31 fraction bits. The table's first entry should be 2, which doesn't fit into 32 bits, so
    // it is rounded down.
    uint32_t Value;
    uint32_t Fall;  // how much smaller the next entry's Value is
};

constexpr auto inverseRoots = [] {
    std::array<InverseRoot, 768> table{};
    const auto at = [](size_t i) { return SlowRoot((UInt128{1} << 72) / (i + 256)); };
    for (size_t i = 0; i < table.size(); ++i) {
        table[i] = {static_cast<uint32_t>(at(i) - (i == 0 ? 1 : 0)), static_cast<uint32_t>(at(i) - at(i + 1))};
    }
    return table;
}();

// Returns the integer part of the square root.
inline uint64_t Root(uint64_t square) {
    if (square == 0) return 0;
    const int shift = std::countl_zero(square) & ~1;
    const uint64_t scaled = square << shift;
    const InverseRoot entry = inverseRoots[(scaled >> 54) - 256];
    const uint64_t inverse = entry.Value - ((uint64_t{entry.Fall} * static_cast<uint32_t>(scaled >> 22)) >> 32);
    uint64_t root = ((scaled >> 32) * inverse) >> 31;
    const auto missing = static_cast<int64_t>(scaled - root * root);
    root += static_cast<uint64_t>(((missing >> 14) * static_cast<int64_t>(inverse)) >> 50);
    root >>= shift / 2;
    const auto rest = static_cast<int64_t>(square - root * root);
    return root + (rest > static_cast<int64_t>(2 * root) ? 1 : 0) - (rest < 0 ? 1 : 0);
}

// --- Sine

// Returns the sine of an angle below 0.8 radians. The angle and the result have 64 fraction bits.
constexpr uint64_t SinSeries(uint64_t angle) {
    const uint64_t square = MulHigh(angle, angle);
    uint64_t sum = ~uint64_t{0};
    for (uint64_t n = 20; n > 0; n -= 2) sum = ~uint64_t{0} - MulHigh(square, sum) / (n * (n + 1));
    return MulHigh(angle, sum);
}
constexpr uint64_t CosSeries(uint64_t angle) {
    const uint64_t square = MulHigh(angle, angle);
    uint64_t sum = ~uint64_t{0};
    for (uint64_t n = 20; n > 0; n -= 2) sum = ~uint64_t{0} - MulHigh(square, sum) / (n * (n - 1));
    return sum;
}

// Returns the sine of an angle, with 62 fraction bits. The angle is given as a fraction of the full turn, with 64
// fraction bits.
constexpr int64_t SinOfTurn(uint64_t turn) {
    constexpr uint64_t halfPi = 0xc90fdaa22168c235;  // a fixed-point number with 63 fraction bits
    uint64_t quarter = turn << 2;
    if ((turn >> 62 & 1) != 0) quarter = uint64_t{0} - quarter;
    uint64_t sine = ~uint64_t{0};
    if (quarter <= uint64_t{1} << 63) {
        if (quarter != 0 || (turn >> 62 & 1) == 0)
            sine = SinSeries(static_cast<uint64_t>((UInt128{quarter} * halfPi) >> 63));
    } else {
        sine = CosSeries(static_cast<uint64_t>((UInt128{uint64_t{0} - quarter} * halfPi) >> 63));
    }
    const auto result = static_cast<int64_t>((sine >> 2) + (sine >> 1 & 1));
    return turn >> 63 != 0 ? -result : result;
}

struct SinPoint {
    int32_t Sin;  // the sine, with 30 fraction bits
    int32_t Cos;
};

constexpr auto sinPoints = [] {
    std::array<SinPoint, 512> table{};
    const auto at = [](size_t i) {
        return static_cast<int32_t>((SinOfTurn(uint64_t{i} << 55) + (int64_t{1} << 31)) >> 32);
    };
    for (size_t i = 0; i < table.size(); ++i) table[i] = {at(i), at(i + 128)};
    return table;
}();

// --- Arc tangent

// atan(i / 64) with 62 fraction bits. Each entry is computed from the previous one: atan(b) - atan(a) = atan((b - a) /
// (1 + a * b)).
constexpr auto arcTangents = [] {
    std::array<uint64_t, 65> table{};
    UInt128 angle = 0;  // a fixed-point number with 110 fraction bits
    for (uint64_t i = 0; i + 1 < table.size(); ++i) {
        const uint64_t divisor = 4096 + i * (i + 1);
        UInt128 power = (UInt128{1} << 116) / divisor;
        for (uint64_t n = 1; power != 0; n += 2) {
            angle = n % 4 == 1 ? angle + power / n : angle - power / n;
            power = power * 64 / divisor * 64 / divisor;
        }
        table[i + 1] = static_cast<uint64_t>((angle + (UInt128{1} << 47)) >> 48);
    }
    return table;
}();

// Returns atan(y / x) in radians, with 62 fraction bits. Requires 0 <= y <= x, and the top bit of x must be set.
uint64_t ArcTangent(uint64_t y, uint64_t x) {
    const uint64_t step = (y >> 6) / (x >> 12);
    // `step` was computed from truncated numbers, so the difference may be slightly negative.
    const UInt128 top = (UInt128{y} << 6) - UInt128{x} * step;
    const uint64_t bottom = static_cast<uint64_t>(((UInt128{x} << 6) + UInt128{y} * step) >> 7);
    const bool below = static_cast<Int128>(top) < 0;
    // The quotient has 66 fraction bits. They fit into 64 bits, because the value is below 1/4.
    const auto rest = static_cast<uint64_t>(((below ? ~top + 1 : top) << 59) / bottom);
    // Rest * rest with 68 fraction bits; it fits into 64 bits, as it is below 1/16.
    const uint64_t square = MulHigh(rest, rest);
    uint64_t sum = (uint64_t{1} << 62) / 9;
    for (const uint64_t n : {7, 5, 3, 1}) sum = (uint64_t{1} << 62) / n - (MulHigh(square, sum) >> 4);
    const uint64_t angle = MulHigh(rest, sum) >> 2;
    return below ? arcTangents[step] - angle : arcTangents[step] + angle;
}

// Returns whether the direction of (x, y) is at least `angle`. y must not be negative, and `angle` is at most Pi.
bool ReachesAngle(uint64_t y, uint64_t x, bool xNegative, const Wide& angle) {
    const auto [sin, cos, sinNegative, cosNegative] = Exact::SinCosOf(angle);
    const Wide up = Wide::Scaled(cos, y, 63);
    const Wide down = Wide::Scaled(sin, x, 63);
    if (cosNegative != xNegative) return xNegative;  // the two angles lie on different sides of the vertical
    return xNegative ? !(down < up) : !(up < down);
}

// Returns the angle of the point (x, y). Arguments and result are fixed-point numbers with `bits` fraction bits.
int64_t Atan2(int64_t rawY, int64_t rawX, int bits) {
    uint64_t y = Raw::Magnitude(rawY);
    uint64_t x = Raw::Magnitude(rawX);
    if (y == 0 && rawX >= 0) return 0;
    const int shift = std::countl_zero(x | y);
    x <<= shift;
    y <<= shift;
    constexpr uint64_t pi = 0xc90fdaa22168c235;  // a fixed-point number with 62 fraction bits
    uint64_t angle = y <= x ? ArcTangent(y, x) : pi / 2 - ArcTangent(x, y);
    if (rawX < 0) angle = pi - angle;

    constexpr uint64_t doubt = 64;
    const int cut = 62 - bits;
    const uint64_t half = uint64_t{1} << (cut - 1);
    auto result = static_cast<int64_t>((angle + half + doubt) >> cut);
    if (result != static_cast<int64_t>((angle + half - doubt) >> cut)) {
        const Wide middle = Wide::Scaled({{0, 0, 0, static_cast<uint64_t>(result) * 2 - 1}}, 1, bits + 1);
        if (!ReachesAngle(y, x, rawX < 0, middle)) --result;
    }
    return rawY < 0 ? -result : result;
}

// --- Powers

constexpr uint64_t ln2 = 0xb17217f7d1cf79ab;  // 64 fraction bits

struct LogPoint {
    uint32_t Inverse;  // 1 / x for the middle of the table's step, with 15 fraction bits
    uint64_t Log;      // -log2(Inverse), 64 fraction bits
};

constexpr auto logPoints = [] {
    std::array<LogPoint, 128> table{};
    for (uint64_t i = 0; i < table.size(); ++i) {
        const uint64_t inverse = ((uint64_t{1} << 23) + (257 + 2 * i) / 2) / (257 + 2 * i);
        // ln(a / b) = 2 * (z + z^3 / 3 + z^5 / 5 ...) with z = (a - b) / (a + b)
        const uint64_t above = (1 << 15) - inverse;
        const uint64_t below = (1 << 15) + inverse;
        UInt128 power = (UInt128{above} << 97) / below;  // 97 fraction bits
        UInt128 sum = 0;
        for (uint64_t n = 1; power != 0; n += 2) {
            sum += power / n;
            power = power * above / below * above / below;
        }
        const auto log = static_cast<uint64_t>(sum >> 32);
        // Divides the natural logarithm by ln 2, which gives the binary logarithm. The constant is the fractional part
        // of 1 / ln 2 = 1.4427.
        table[i] = {static_cast<uint32_t>(inverse), log + MulHigh(log, 0x71547652b82fe177)};
    }
    return table;
}();

constexpr auto exp2Points = [] {
    std::array<uint64_t, 128> table{};  // 2^(i / 128), 63 fraction bits
    for (uint64_t i = 0; i < table.size(); ++i) {
        constexpr uint64_t one = uint64_t{1} << 63;
        const auto exponent = static_cast<uint64_t>((UInt128{ln2} * i) >> 7);
        table[i] = one;
        for (uint64_t n = 24; n > 0; --n) table[i] = one + MulHigh(exponent, table[i]) / n;
    }
    return table;
}();

constexpr int64_t MulShift(int64_t a, int64_t b, int shift) { return static_cast<int64_t>((Int128{a} * b) >> shift); }

// Returns log2(1 + t) for a small t. Both are fixed-point numbers: t has 70 fraction bits, the result has 64, and its
// last two bits may be wrong.
int64_t LogTail(int64_t t) {
    // cN is 1 / (N ln 2), with 62 fraction bits.
    constexpr int64_t c1 = 0x5c551d94ae0bf85e, c2 = 0x2e2a8eca5705fc2f, c3 = 0x1ec709dc3a03fd75,
                      c4 = 0x171547652b82fe17, c5 = 0x12776c50ef9bfe79, c6 = 0x0f6384ee1d01feba,
                      c7 = 0x0d30bb153d6f6ca0;
    const int64_t square = MulShift(t, t, 70);
    const int64_t high = c5 - MulShift(t, c6, 70) + MulShift(square, c7, 70);
    const int64_t middle = c3 - MulShift(t, c4, 70) + MulShift(square, high, 70);
    return MulShift(t, c1 - MulShift(t, c2, 70) + MulShift(square, middle, 70), 68);
}
Int128 Log2(uint64_t mantissa) {
    const LogPoint& point = logPoints[mantissa >> 56 & 127];
    const auto rest = static_cast<Int128>(UInt128{mantissa} * point.Inverse - (UInt128{1} << 78));
    return Int128{point.Log} + LogTail(static_cast<int64_t>(rest >> 8));
}

// Returns 2 to the power of `fraction`, a fixed-point number with 64 fraction bits. The result can be 1 or more, so it
// only has 63 fraction bits.
uint64_t Exp2(uint64_t fraction) {
    constexpr uint64_t ln2 = 0xb17217f7d1cf79ab;     // 64 fraction bits
    const uint64_t x = MulHigh(fraction << 7, ln2);  // 71 fraction bits, since x is below 1/128
    const uint64_t square = MulHigh(x, x);  // x * x with 78 fraction bits; it fits into 64 bits, as it is below 2^-14
    constexpr uint64_t one = uint64_t{1} << 63;
    // (e^x - 1) / x, as a fixed-point number with 63 fraction bits
    const uint64_t high = one / 120 + (MulHigh(x, one / 720) >> 7) + (MulHigh(square, one / 5040) >> 14);
    const uint64_t middle = one / 6 + (MulHigh(x, one / 24) >> 7) + (MulHigh(square, high) >> 14);
    const uint64_t sum = one + (MulHigh(x, one / 2) >> 7) + (MulHigh(square, middle) >> 14);
    const uint64_t point = exp2Points[fraction >> 57];
    return point + (MulHigh(point, MulHigh(x, sum) << 1) >> 7);
}

// Computes a power like Pow, but with three times as many bits, for results that can't be rounded safely otherwise. `a`
// is `mantissa` times 2^`whole`, `times` the magnitude of b, and `isNegative` the sign of the result's exponent.
int64_t PowExactly(uint64_t mantissa, int whole, uint64_t times, bool isNegative, int bits, int64_t most) {
    Wide log = Exact::Log2(mantissa);
    const Wide wholeLog{{0, 0, 0, static_cast<uint64_t>(whole < 0 ? -whole : whole)}};
    log = whole < 0 ? wholeLog - log : wholeLog + log;
    Wide exponent = Wide::Scaled(log, times, bits);
    auto places = static_cast<int64_t>(exponent.Part[3]);
    exponent.Part[3] = 0;
    if (isNegative) {
        places = -places;
        if (!exponent.IsZero()) {
            exponent = Wide::One() - exponent;
            --places;
        }
    }
    places += bits;
    if (places >= 64) return most;
    if (places < -2) return 0;
    // Adds a tiny amount, because the computed power may be slightly too low. Otherwise, a result halfway between two
    // numbers could be rounded down.
    const Wide power = Exact::Exp2(exponent) + Wide{{uint64_t{1} << 52, 0, 0, 0}};
    const UInt128 top = (UInt128{power.Part[3]} << 64) | power.Part[2];
    const UInt128 rounded = ((top >> (63 - places)) + 1) >> 1;
    return rounded > static_cast<UInt128>(most) ? most : static_cast<int64_t>(rounded);
}

// Returns a to the power of b. Arguments and result are fixed-point numbers with `bits` fraction bits. `a` must be
// above 0.
int64_t Pow(int64_t a, int64_t b, int bits, int64_t most) {
    const int shift = std::countl_zero(static_cast<uint64_t>(a));
    const uint64_t mantissa = static_cast<uint64_t>(a) << shift;
    const int whole = 63 - shift - bits;
    const Int128 log = (Int128{whole} << 64) + Log2(mantissa);
    if (b == 0 || (mantissa == uint64_t{1} << 63 && whole == 0)) return int64_t{1} << bits;

    // Computes the exponent in a^b = 2^exponent, with 64 fraction bits.
    const bool negative = (log < 0) != (b < 0);
    const UInt128 size = static_cast<UInt128>(log < 0 ? -log : log);
    const uint64_t times = Raw::Magnitude(b);
    const UInt128 low = UInt128{static_cast<uint64_t>(size)} * times;
    const UInt128 high = (size >> 64) * times + (low >> 64);
    if ((high >> bits) >= 64) return negative ? 0 : most;
    const UInt128 scaled = (high << (64 - bits)) | (static_cast<uint64_t>(low) >> bits);
    const Int128 exponent = negative ? -static_cast<Int128>(scaled) : static_cast<Int128>(scaled);
    const int places = static_cast<int>(exponent >> 64) + bits;  // the position of the result's top bit

    // The largest possible error of the fast result. If it could affect the rounding, the exact computation decides.
    const UInt128 doubt = (UInt128{times} >> bits << 3) + 64;
    if (places >= 65) return most;
    if (places < -2) return 0;
    if (doubt < uint64_t{1} << 60) {
        const UInt128 power = Exp2(static_cast<uint64_t>(exponent));
        const int cut = 62 - places;
        const auto round = [&](UInt128 value) { return ((cut >= 0 ? value >> cut : value << -cut) + 1) >> 1; };
        const UInt128 least = round(power - doubt);
        if (least == round(power + doubt))
            return least > static_cast<UInt128>(most) ? most : static_cast<int64_t>(least);
    }
    return PowExactly(mantissa, whole, times, negative, bits, most);
}

}  // namespace

Fix64 Fix64::Sqrt(Fix64 a) {
    if (a.m_rawValue <= 0) return Zero();
    const auto raw = static_cast<uint64_t>(a.m_rawValue);
    const int shift = std::countl_zero(raw) & ~1;
    const uint64_t scaled = raw << shift;
    const uint64_t root = Root(scaled);
    uint64_t result = (root << 16) + ((scaled - root * root) << 15) / root;
    result >>= shift / 2;
    const auto rest = static_cast<int64_t>((raw << 32) - result * result);
    return FromRaw(static_cast<int64_t>(result) + (rest > static_cast<int64_t>(2 * result) ? 1 : 0) -
                   (rest < 0 ? 1 : 0));
}

Fix32 Fix64::Sqrt32(Fix64 a) {
    return a.m_rawValue <= 0 ? Fix32::Zero()
                             : Fix32::FromRaw(static_cast<int32_t>(Root(static_cast<uint64_t>(a.m_rawValue))));
}

Fix32 Fix32::Sqrt(Fix32 a) { return Fix64::Sqrt32(Fix64(a)); }

Fix32 Fix32::Sin(Fix32 a) {
    // Computes which fraction of a full turn the angle is, with 64 bits. perTurn is 2^48 / (2 Pi), and perTurnRest
    // contains its next 32 bits.
    constexpr uint64_t perTurn = 0x28be60db9391;
    constexpr uint64_t perTurnRest = 0x054a7f09;
    const uint64_t size = Raw::Magnitude(a.m_rawValue);
    const uint64_t turn = size * perTurn + ((size * perTurnRest) >> 32);

    // Looks up the nearest point in the table and corrects it with a short series, which gives 30 exact bits.
    const uint64_t nearest = (turn + (uint64_t{1} << 54)) >> 55;
    const SinPoint point = sinPoints[nearest & 511];
    constexpr int64_t twoPi = 1686629713;  // a fixed-point number with 28 fraction bits
    // In radians, with 37 fraction bits.
    const int64_t angle = ((static_cast<int64_t>(turn - (nearest << 55)) >> 23) * twoPi) >> 32;
    const int64_t halfSquare = (angle * angle) >> 38;
    const int64_t shortened = angle - ((angle * halfSquare) >> 37) / 3;
    int64_t sine = int64_t{point.Sin} * (1 << 14) + ((point.Cos * shortened - point.Sin * halfSquare) >> 23);

    constexpr int64_t half = 1 << 27;
    constexpr int64_t doubt = 1 << 14;
    int64_t result = (sine + half + doubt) >> 28;
    if (result != (sine + half - doubt) >> 28) result = (SinOfTurn(turn) + (int64_t{1} << 45)) >> 46;
    return FromRaw(static_cast<int32_t>(a.m_rawValue < 0 ? -result : result));
}

Fix64 Fix64::Sin(Fix64 a) {
    constexpr uint64_t perTurn = 0x28be60db9391054a;  // 2^64 / (2 Pi); perTurnRest contains the next 64 bits
    constexpr uint64_t perTurnRest = 0x7f09d5f47d4d3770;
    const uint64_t size = Raw::Magnitude(a.m_rawValue);
    const auto turn = static_cast<uint64_t>((UInt128{size} * perTurn + MulHigh(size, perTurnRest)) >> 32);
    const int64_t sine = SinOfTurn(turn);
    constexpr int64_t half = 1 << 29;
    constexpr int64_t doubt = 64;
    int64_t result = (sine + half + doubt) >> 30;
    if (result != (sine + half - doubt) >> 30) {
        const Exact::SinCos exact = Exact::SinCosOf({{0, 0, size << 32, size >> 32}});
        result = static_cast<int64_t>(((exact.Sin.Part[3] << 33) + (exact.Sin.Part[2] >> 31) + 1) >> 1);
        if (exact.SinNegative) result = -result;
    }
    return FromRaw(a.m_rawValue < 0 ? -result : result);
}

Fix32 Fix32::Atan2(Fix32 y, Fix32 x) {
    return FromRaw(static_cast<int32_t>(Gushmere::Atan2(y.m_rawValue, x.m_rawValue, 16)));
}
Fix64 Fix64::Atan2(Fix64 y, Fix64 x) { return FromRaw(Gushmere::Atan2(y.m_rawValue, x.m_rawValue, 32)); }

Fix32 Fix32::Pow(Fix32 a, Fix32 b) {
    if (a.m_rawValue <= 0) return Zero();
    return FromRaw(static_cast<int32_t>(Gushmere::Pow(a.m_rawValue, b.m_rawValue, 16, INT32_MAX)));
}
Fix64 Fix64::Pow(Fix64 a, Fix64 b) {
    if (a.m_rawValue <= 0) return Zero();
    return FromRaw(Gushmere::Pow(a.m_rawValue, b.m_rawValue, 32, INT64_MAX));
}

// --- Functions for completeness only; no rule uses them

Fix64 Fix64::Log2(Fix64 a) {
    if (a.m_rawValue <= 0) return Zero();
    const int shift = std::countl_zero(static_cast<uint64_t>(a.m_rawValue));
    const Int128 log =
        Int128{31 - shift} * (Int128{1} << 64) + Gushmere::Log2(static_cast<uint64_t>(a.m_rawValue) << shift);
    return FromRaw(static_cast<int64_t>((log + (int64_t{1} << 31)) >> 32));
}
Fix64 Fix64::Log(Fix64 a) { return Log2(a) * FromRaw(2977044472); }  // ln 2
Fix64 Fix64::Exp(Fix64 a) { return Pow(E(), a); }
Fix64 Fix64::RSqrt(Fix64 a) { return One() / Sqrt(a); }
Fix64 Fix64::Tan(Fix64 a) { return Sin(a) / Cos(a); }
Fix64 Fix64::Asin(Fix64 a) { return Atan2(a, Sqrt(One() - a * a)); }

Fix32 Fix32::Log2(Fix32 a) { return Narrow(Fix64::Log2(Fix64(a))); }
Fix32 Fix32::Log(Fix32 a) { return Narrow(Fix64::Log(Fix64(a))); }
Fix32 Fix32::Exp(Fix32 a) { return Narrow(Fix64::Exp(Fix64(a))); }
Fix32 Fix32::RSqrt(Fix32 a) { return Narrow(Fix64::RSqrt(Fix64(a))); }
Fix32 Fix32::Tan(Fix32 a) { return Narrow(Fix64::Tan(Fix64(a))); }
Fix32 Fix32::Asin(Fix32 a) { return Narrow(Fix64::Asin(Fix64(a))); }

}  // namespace Gushmere
