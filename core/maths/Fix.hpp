/*
 * Stores numbers as integers scaled by 2^16 (Fix32) or 2^32 (Fix64) and computes on these raw
 * values. Sums and differences go through the helpers in Raw, which define what happens on
 * overflow. Mixed operands are converted to the wider type first, except that multiplying or
 * dividing a number by an int works on the raw value directly. Fix32 becomes Fix64 without loss;
 * the way back is either the Fix32 constructor, which rounds down and wraps around, or Narrow,
 * which rounds to the nearest value and saturates. Members of Fix32 that need the complete Fix64
 * are defined after it.
 */
#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"

// Fixed-point numbers. The rules use them for all quantities, so that a level gives the same result on every machine.
// Sums, differences and integer products wrap around on overflow, and nothing throws. Only this file contains
// arithmetic that can overflow; it uses unsigned integers to avoid undefined behaviour.
namespace Gushmere {

struct Fix64;

// Declares faster but less exact versions of the maths functions, for drawing and estimates. The rules never use them.
// FixFast.cpp lists their errors.
#define GUSHMERE_COARSE(Fix, Speed)                                   \
    static Fix Div##Speed(Fix a, Fix b);                              \
    static Fix Rcp##Speed(Fix a);                                     \
    static Fix Sqrt##Speed(Fix a);                                    \
    static Fix RSqrt##Speed(Fix a);                                   \
    static Fix Exp##Speed(Fix a);                                     \
    static Fix Exp2##Speed(Fix a);                                    \
    static Fix Log##Speed(Fix a);                                     \
    static Fix Log2##Speed(Fix a);                                    \
    static Fix Pow##Speed(Fix a, Fix b);                              \
    static Fix Sin##Speed(Fix a);                                     \
    static Fix Cos##Speed(Fix a) { return Sin##Speed(a + PiHalf()); } \
    static Fix Tan##Speed(Fix a);                                     \
    static Fix Asin##Speed(Fix a);                                    \
    static Fix Acos##Speed(Fix a);                                    \
    static Fix Atan2##Speed(Fix y, Fix x);                            \
    static Fix Atan##Speed(Fix a) { return Atan2##Speed(a, One()); }

namespace Raw {
// Keeps the low 32 bits: 2147483648 becomes -2147483648.
constexpr int32_t Wrap32(int64_t value) { return static_cast<int32_t>(static_cast<uint32_t>(value)); }
// The sum, difference or product of two 32-bit numbers fits into 64 bits, so nothing is lost
// before Wrap32.
constexpr int32_t Add(int32_t a, int32_t b) { return Wrap32(int64_t{a} + b); }
constexpr int32_t Sub(int32_t a, int32_t b) { return Wrap32(int64_t{a} - b); }
constexpr int32_t Mul(int32_t a, int32_t b) { return Wrap32(int64_t{a} * b); }
// There is no wider standard type to compute in here, so the unsigned casts provide the
// wraparound.
constexpr int64_t Add(int64_t a, int64_t b) {
    return static_cast<int64_t>(static_cast<uint64_t>(a) + static_cast<uint64_t>(b));
}
constexpr int64_t Sub(int64_t a, int64_t b) {
    return static_cast<int64_t>(static_cast<uint64_t>(a) - static_cast<uint64_t>(b));
}
constexpr int64_t Mul(int64_t a, int64_t b) {
    return static_cast<int64_t>(static_cast<uint64_t>(a) * static_cast<uint64_t>(b));
}
// Returns the absolute value as an unsigned number, because that of INT64_MIN, 2^63, doesn't fit
// into int64_t.
constexpr uint64_t Magnitude(int64_t value) {
    return value < 0 ? uint64_t{0} - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
}
template <class Int>
constexpr Int Remainder(Int a, Int b) {
    // The result has the sign of `a`: -7 and 3 give -1. The case -1 is separate because the lowest
    // value % -1 is undefined in C++, although the remainder is plainly 0.
    return b == 0 ? a : b == -1 ? Int{0} : static_cast<Int>(a % b);
}
int32_t FromReal32(float scaled);  // truncates and saturates; infinity gives the lowest value, NaN gives 0
int32_t FromReal32(double scaled);
int64_t FromReal64(float scaled);
int64_t FromReal64(double scaled);
}  // namespace Raw

// A signed 16.16 fixed-point number.
struct Fix32 {
    // The number times 65536, so 1.5 is stored as 98304.
    int32_t m_rawValue = 0;

    static constexpr int32_t RawOne = 1 << 16;

    constexpr Fix32() = default;
    // Whole numbers from -32768 to 32767 fit; 32768 wraps around to -32768.
    constexpr explicit Fix32(int value) : m_rawValue(Raw::Wrap32(int64_t{value} * RawOne)) {}
    // Cuts off what is below 1/65536: 0.1 is 6553.6 steps and becomes 6553.
    explicit Fix32(float value) : m_rawValue(Raw::FromReal32(value * 65536.0f)) {}
    explicit Fix32(double value) : m_rawValue(Raw::FromReal32(value * 65536.0)) {}
    constexpr explicit Fix32(Fix64 value);  // keeps bits 16 to 47, so values out of range wrap around
    // Takes the raw value as it is, without scaling: FromRaw(1) is 1/65536, while Fix32(1) is 1.
    static constexpr Fix32 FromRaw(int32_t raw) {
        Fix32 result;
        result.m_rawValue = raw;
        return result;
    }
    static constexpr Fix32 FromInt(int value) { return Fix32(value); }

    static constexpr Fix32 Neg1() { return FromRaw(-65536); }
    static constexpr Fix32 Zero() { return FromRaw(0); }
    static constexpr Fix32 Half() { return FromRaw(32768); }
    static constexpr Fix32 One() { return FromRaw(65536); }
    static constexpr Fix32 Two() { return FromRaw(131072); }
    static constexpr Fix32 Pi() { return FromRaw(205887); }
    static constexpr Fix32 Pi2() { return FromRaw(411774); }
    // Twice this value is 205886, one step less than Pi, whereas Pi2 is exactly twice Pi. Sums of
    // these constants therefore don't always cancel out.
    static constexpr Fix32 PiHalf() { return FromRaw(102943); }
    static constexpr Fix32 E() { return FromRaw(178145); }
    static constexpr Fix32 MinValue() { return FromRaw(INT32_MIN); }
    static constexpr Fix32 MaxValue() { return FromRaw(INT32_MAX); }

    // A float has 24 significant bits, so large values get rounded here. Double is exact.
    float Float() const { return static_cast<float>(m_rawValue) * (1.0f / 65536.0f); }
    double Double() const { return static_cast<double>(m_rawValue) * (1.0 / 65536.0); }
    constexpr explicit operator int() const { return m_rawValue >> 16; }  // rounds down

    friend constexpr bool operator==(Fix32, Fix32) = default;
    friend constexpr auto operator<=>(Fix32, Fix32) = default;
    friend constexpr bool operator==(Fix32 a, int b) { return a == Fix32(b); }
    // The int is converted first and can wrap around: a comparison with 40000 really compares with
    // -25536.
    friend constexpr auto operator<=>(Fix32 a, int b) { return a <=> Fix32(b); }

    friend constexpr Fix32 operator+(Fix32 a, Fix32 b) { return FromRaw(Raw::Add(a.m_rawValue, b.m_rawValue)); }
    friend constexpr Fix32 operator-(Fix32 a, Fix32 b) { return FromRaw(Raw::Sub(a.m_rawValue, b.m_rawValue)); }
    // The negative of MinValue doesn't exist, so MinValue stays as it is.
    friend constexpr Fix32 operator-(Fix32 a) { return FromRaw(Raw::Sub(0, a.m_rawValue)); }
    friend constexpr Fix32 operator*(Fix32 a, Fix32 b) {
        // The shift rounds down, also for negative products: raw -1 times Half stays raw -1, while
        // raw 1 times Half gives 0. Reordering factors can therefore change a result.
        return FromRaw(Raw::Wrap32((int64_t{a.m_rawValue} * b.m_rawValue) >> 16));
    }
    friend constexpr Fix32 operator/(Fix32 a, Fix32 b) {
        // Both divisors give 0 instead of a quotient, so callers have to check for them if 0 isn't
        // a fitting answer.
        if (b.m_rawValue == 0 || b.m_rawValue == INT32_MIN) return Zero();
        // Scaling before the division keeps the fraction: 1 / 3 is 65536 * 65536 / 196608, or raw
        // 21845. Unlike the product, this rounds towards zero.
        return FromRaw(Raw::Wrap32(int64_t{a.m_rawValue} * RawOne / b.m_rawValue));
    }
    // Both raw values have the same scale, so their remainder needs no correction. The sign
    // follows `a`: -5.5 % 2 is -1.5. A divisor of 0 returns `a`.
    friend constexpr Fix32 operator%(Fix32 a, Fix32 b) { return FromRaw(Raw::Remainder(a.m_rawValue, b.m_rawValue)); }
    friend constexpr Fix32 operator+(Fix32 a, int b) { return a + Fix32(b); }
    friend constexpr Fix32 operator+(int a, Fix32 b) { return Fix32(a) + b; }
    friend constexpr Fix32 operator-(Fix32 a, int b) { return a - Fix32(b); }
    friend constexpr Fix32 operator-(int a, Fix32 b) { return Fix32(a) - b; }
    // Multiplies the raw value without converting `b`, so nothing is rounded and `b` may exceed
    // the range of Fix32: 0.25 * 40000 gives 10000.
    friend constexpr Fix32 operator*(Fix32 a, int b) { return FromRaw(Raw::Mul(a.m_rawValue, b)); }
    friend constexpr Fix32 operator*(int a, Fix32 b) { return b * a; }
    // Divides the raw value, rounding towards zero.
    friend constexpr Fix32 operator/(Fix32 a, int b) {
        // The division is done in 64 bits because the lowest raw value divided by -1 doesn't fit
        // into 32.
        return b == 0 ? Zero() : FromRaw(Raw::Wrap32(int64_t{a.m_rawValue} / b));
    }
    friend constexpr Fix32 operator/(int a, Fix32 b) { return Fix32(a) / b; }
    friend constexpr Fix32 operator%(Fix32 a, int b) { return a % Fix32(b); }
    friend constexpr Fix32 operator%(int a, Fix32 b) { return Fix32(a) % b; }
    constexpr Fix32& operator+=(Fix32 b) { return *this = *this + b; }
    constexpr Fix32& operator-=(Fix32 b) { return *this = *this - b; }
    constexpr Fix32& operator*=(Fix32 b) { return *this = *this * b; }
    constexpr Fix32& operator+=(int b) { return *this = *this + b; }
    constexpr Fix32& operator-=(int b) { return *this = *this - b; }
    // Adds a whole 1, not the smallest step.
    constexpr Fix32& operator++() { return *this += One(); }
    constexpr Fix32& operator--() { return *this -= One(); }

    static constexpr Fix64 Mul64(Fix32 a, Fix32 b);  // the exact product
    static constexpr Fix32 Ratio(int a, int b) {
        // Gives fractions without using floating point, cut off towards zero: Ratio(3, 10) is
        // 196608 / 10, or raw 19660.
        return b == 0 ? Zero() : FromRaw(Raw::Wrap32(int64_t{a} * RawOne / b));
    }
    static constexpr Fix32 Ratio10(int a) { return Ratio(a, 10); }
    static constexpr Fix32 Ratio100(int a) { return Ratio(a, 100); }
    static constexpr Fix32 Ratio1000(int a) { return Ratio(a, 1000); }
    // Rounds down, whereas `/ 2` rounds towards zero: raw -3 becomes -2 here, but -1 there.
    static constexpr Fix32 Div2(Fix32 a) { return FromRaw(a.m_rawValue >> 1); }

    static constexpr int FloorToInt(Fix32 a) { return a.m_rawValue >> 16; }
    // Adding one step less than 1 moves every fraction past the next whole number and leaves whole
    // numbers alone. Above 32767 the sum wraps around and the result is -32768.
    static constexpr int CeilToInt(Fix32 a) { return Raw::Add(a.m_rawValue, RawOne - 1) >> 16; }
    // Halves go up: 2.5 gives 3 and -2.5 gives -2.
    static constexpr int RoundToInt(Fix32 a) { return Raw::Add(a.m_rawValue, RawOne / 2) >> 16; }
    // Clearing the fraction bits rounds down for negative numbers too: -1.25 becomes -2.
    static constexpr Fix32 Floor(Fix32 a) { return FromRaw(a.m_rawValue & ~(RawOne - 1)); }
    static constexpr Fix32 Ceil(Fix32 a) { return Floor(FromRaw(Raw::Add(a.m_rawValue, RawOne - 1))); }
    static constexpr Fix32 Round(Fix32 a) { return Floor(FromRaw(Raw::Add(a.m_rawValue, RawOne / 2))); }
    // The result is at least 0 and below 1, even for negative numbers: -1.25 gives 0.75. Floor and
    // Fract add up to the number again.
    static constexpr Fix32 Fract(Fix32 a) { return FromRaw(a.m_rawValue & (RawOne - 1)); }
    // Abs(MinValue) is still MinValue and thus negative. Nabs, the negated absolute value, has no
    // such exception.
    static constexpr Fix32 Abs(Fix32 a) { return a.m_rawValue < 0 ? -a : a; }
    static constexpr Fix32 Nabs(Fix32 a) { return a.m_rawValue < 0 ? a : -a; }
    static constexpr int Sign(Fix32 a) { return (a.m_rawValue > 0) - (a.m_rawValue < 0); }
    static constexpr Fix32 Min(Fix32 a, Fix32 b) { return a < b ? a : b; }
    static constexpr Fix32 Max(Fix32 a, Fix32 b) { return a > b ? a : b; }
    // Like TMath::Clamp, but checks the upper bound first. The results differ if min is greater than max.
    static constexpr Fix32 Clamp(Fix32 a, Fix32 min, Fix32 max) { return a > max ? max : a < min ? min : a; }
    // Computes a weighted mean of both ends. TMath::Lerp adds a part of the difference instead, which rounds
    // differently.
    static constexpr Fix32 Lerp(Fix32 a, Fix32 b, Fix32 t) { return (One() - t) * a + t * b; }
    static constexpr Fix32 RadToDeg(Fix32 a) { return FromRaw(Raw::Wrap32((int64_t{a.m_rawValue} * 3754943) >> 16)); }
    // The factor is coarse: 180 degrees give raw 205740, which is 147 steps less than Pi. Don't
    // expect the result to equal the constants above.
    static constexpr Fix32 DegToRad(Fix32 a) { return FromRaw(Raw::Wrap32((int64_t{a.m_rawValue} * 1143) >> 16)); }

    // These functions use only integer arithmetic. Square roots are rounded down, all other results to the nearest
    // value. Pow returns the largest value instead of overflowing.
    static Fix32 Sqrt(Fix32 a);
    static Fix32 Sin(Fix32 a);
    // The sum wraps around for angles within PiHalf of MaxValue.
    static Fix32 Cos(Fix32 a) { return Sin(a + PiHalf()); }
    static Fix32 Atan2(Fix32 y, Fix32 x);
    static Fix32 Pow(Fix32 a, Fix32 b);

    // Functions that no game rule uses; they only complete the class. Their results are close to the true value, but
    // not always the nearest one.
    static constexpr Fix32 Div(Fix32 a, Fix32 b) { return a / b; }
    static Fix32 SqrtPrecise(Fix32 a) { return Sqrt(a); }
    // The reciprocal of 0 is 0, as for every division by 0 in this type.
    static constexpr Fix32 Rcp(Fix32 a) { return One() / a; }
    static Fix32 RSqrt(Fix32 a);
    static Fix32 Exp(Fix32 a);
    static Fix32 Exp2(Fix32 a) { return Pow(Two(), a); }
    static Fix32 Log(Fix32 a);  // returns 0 if the logarithm is undefined
    static Fix32 Log2(Fix32 a);
    static Fix32 Tan(Fix32 a);
    static Fix32 Asin(Fix32 a);
    static Fix32 Acos(Fix32 a) { return PiHalf() - Asin(a); }
    static Fix32 Atan(Fix32 a) { return Atan2(a, One()); }
    // Declares DivFast, SinFast and the rest as members; the next line does the same with the
    // ending Fastest.
    GUSHMERE_COARSE(Fix32, Fast)
    GUSHMERE_COARSE(Fix32, Fastest)

    std::string ToString() const;
    GUSHMERE_SHOW(m_rawValue)
};

// A signed 32.32 fixed-point number.
struct Fix64 {
    // The number times 2^32, so the smallest step is 1/4294967296.
    int64_t m_rawValue = 0;

    static constexpr int64_t RawOne = int64_t{1} << 32;

    constexpr Fix64() = default;
    // Every 32-bit int fits, so nothing wraps around here.
    constexpr explicit Fix64(int value) : m_rawValue(int64_t{value} * RawOne) {}
    // The shift drops the upper 32 bits of the argument, and values from 2^31 up to 2^32 - 1 come
    // out negative.
    constexpr explicit Fix64(uint64_t value) : m_rawValue(static_cast<int64_t>(value << 32)) {}
    // Scaling by a power of two doesn't round, so the result has just the float's own precision.
    explicit Fix64(float value) : m_rawValue(Raw::FromReal64(value * 4294967296.0f)) {}
    explicit Fix64(double value) : m_rawValue(Raw::FromReal64(value * 4294967296.0)) {}
    // Shifts the fraction from 16 to 32 bits, which is exact for every Fix32.
    constexpr explicit Fix64(Fix32 value) : m_rawValue(int64_t{value.m_rawValue} * 65536) {}
    static constexpr Fix64 FromRaw(int64_t raw) {
        Fix64 result;
        result.m_rawValue = raw;
        return result;
    }
    static constexpr Fix64 FromInt(int value) { return Fix64(value); }
    // The detour through float turns 16777217 into 16777216. Values from 2^31 upwards become
    // MaxValue.
    static Fix64 FromLong(int64_t value) { return Fix64(static_cast<float>(value)); }  // keeps 24 significant bits

    static constexpr Fix64 Neg1() { return FromRaw(-RawOne); }
    static constexpr Fix64 Zero() { return FromRaw(0); }
    static constexpr Fix64 Half() { return FromRaw(RawOne / 2); }
    static constexpr Fix64 One() { return FromRaw(RawOne); }
    static constexpr Fix64 Two() { return FromRaw(RawOne * 2); }
    static constexpr Fix64 Pi() { return FromRaw(13493037705); }
    // Each constant is rounded on its own, so this is one step less than twice Pi.
    static constexpr Fix64 Pi2() { return FromRaw(26986075409); }
    static constexpr Fix64 PiHalf() { return FromRaw(6746518852); }
    static constexpr Fix64 E() { return FromRaw(11674931555); }
    static constexpr Fix64 MinValue() { return FromRaw(INT64_MIN); }
    static constexpr Fix64 MaxValue() { return FromRaw(INT64_MAX); }

    float Float() const { return static_cast<float>(m_rawValue) * (1.0f / 4294967296.0f); }
    double Double() const { return static_cast<double>(m_rawValue) * (1.0 / 4294967296.0); }
    constexpr explicit operator int() const { return static_cast<int>(m_rawValue >> 32); }  // rounds down

    friend constexpr bool operator==(Fix64, Fix64) = default;
    friend constexpr auto operator<=>(Fix64, Fix64) = default;
    friend constexpr bool operator==(Fix64 a, int b) { return a == Fix64(b); }
    friend constexpr auto operator<=>(Fix64 a, int b) { return a <=> Fix64(b); }
    // Widening the Fix32 is exact, so these mixed comparisons don't round.
    friend constexpr bool operator==(Fix64 a, Fix32 b) { return a == Fix64(b); }
    friend constexpr auto operator<=>(Fix64 a, Fix32 b) { return a <=> Fix64(b); }

    friend constexpr Fix64 operator+(Fix64 a, Fix64 b) { return FromRaw(Raw::Add(a.m_rawValue, b.m_rawValue)); }
    friend constexpr Fix64 operator-(Fix64 a, Fix64 b) { return FromRaw(Raw::Sub(a.m_rawValue, b.m_rawValue)); }
    friend constexpr Fix64 operator-(Fix64 a) { return FromRaw(Raw::Sub(int64_t{0}, a.m_rawValue)); }
    // Returns the low 64 bits of floor(a * b / 2^32).
    friend constexpr Fix64 operator*(Fix64 a, Fix64 b) {
        // Splits each factor into a signed upper half and an unsigned lower half. For 1.5 * 1.5,
        // both upper halves are 1 and both lower halves are 2^31.
        const int64_t highA = a.m_rawValue >> 32;
        const int64_t highB = b.m_rawValue >> 32;
        // The cast to uint32_t keeps the sign bits out of the lower half: -0.5 is the upper half
        // -1 plus the lower half 2^31.
        const uint64_t lowA = static_cast<uint32_t>(a.m_rawValue);
        const uint64_t lowB = static_cast<uint32_t>(b.m_rawValue);
        // Adds the partial products modulo 2^64. Just the last one loses bits, so the whole sum is
        // rounded down once. In the example, 1.5 + 0.5 + 0.25 gives 2.25.
        return FromRaw(static_cast<int64_t>(static_cast<uint64_t>(highA) * static_cast<uint64_t>(b.m_rawValue) +
                                            lowA * static_cast<uint64_t>(highB) + ((lowA * lowB) >> 32)));
    }
    // Returns the exact quotient, rounded towards zero. If it doesn't fit or b is 0, returns MaxValue, whatever the
    // signs.
    friend constexpr Fix64 operator/(Fix64 a, Fix64 b) {
        // Dividing magnitudes makes the quotient round towards zero. The sign is put back at the
        // end.
        const uint64_t top = Raw::Magnitude(a.m_rawValue);
        const uint64_t bottom = Raw::Magnitude(b.m_rawValue);
        // Past this test, top * 2^32 / bottom fits into 64 unsigned bits. It also catches a
        // divisor of 0 before the division, even for 0 / 0.
        if ((top >> 32) >= bottom) return MaxValue();
        __extension__ using Wide = unsigned __int128;
        // If `top` is below 2^32, the shifted value fits into 64 bits and the slower 128-bit
        // division isn't needed.
        const uint64_t quotient =
            top >> 32 == 0 ? (top << 32) / bottom : static_cast<uint64_t>((static_cast<Wide>(top) << 32) / bottom);
        const auto result = static_cast<int64_t>(quotient);
        // 1 / -3 has the quotient 1431655765 and becomes raw -1431655765.
        return FromRaw((a.m_rawValue < 0) != (b.m_rawValue < 0) ? Raw::Sub(int64_t{0}, result) : result);
    }
    friend constexpr Fix64 operator%(Fix64 a, Fix64 b) { return FromRaw(Raw::Remainder(a.m_rawValue, b.m_rawValue)); }
    friend constexpr Fix64 operator+(Fix64 a, int b) { return a + Fix64(b); }
    friend constexpr Fix64 operator+(int a, Fix64 b) { return Fix64(a) + b; }
    friend constexpr Fix64 operator-(Fix64 a, int b) { return a - Fix64(b); }
    friend constexpr Fix64 operator-(int a, Fix64 b) { return Fix64(a) - b; }
    friend constexpr Fix64 operator+(Fix64 a, Fix32 b) { return a + Fix64(b); }
    friend constexpr Fix64 operator-(Fix64 a, Fix32 b) { return a - Fix64(b); }
    // Works on the raw value, so the product is exact unless it wraps around.
    friend constexpr Fix64 operator*(Fix64 a, int b) { return FromRaw(Raw::Mul(a.m_rawValue, int64_t{b})); }
    friend constexpr Fix64 operator*(int a, Fix64 b) { return b * a; }
    // Divides the raw value, rounding towards zero.
    friend constexpr Fix64 operator/(Fix64 a, int b) {
        // An int divisor of 0 gives 0, while a Fix64 divisor of 0 gives MaxValue. Changing the
        // type of a divisor changes this case.
        if (b == 0) return Zero();
        // The lowest raw value divided by -1 would be undefined, while the negation wraps around.
        return b == -1 ? -a : FromRaw(a.m_rawValue / b);
    }
    friend constexpr Fix64 operator/(int a, Fix64 b) { return Fix64(a) / b; }
    friend constexpr Fix64 operator%(Fix64 a, int b) { return a % Fix64(b); }
    friend constexpr Fix64 operator%(int a, Fix64 b) { return Fix64(a) % b; }
    constexpr Fix64& operator+=(Fix64 b) { return *this = *this + b; }
    constexpr Fix64& operator-=(Fix64 b) { return *this = *this - b; }
    constexpr Fix64& operator*=(Fix64 b) { return *this = *this * b; }
    constexpr Fix64& operator+=(Fix32 b) { return *this = *this + b; }
    constexpr Fix64& operator-=(Fix32 b) { return *this = *this - b; }
    constexpr Fix64& operator+=(int b) { return *this = *this + b; }
    constexpr Fix64& operator-=(int b) { return *this = *this - b; }
    constexpr Fix64& operator++() { return *this += One(); }
    constexpr Fix64& operator--() { return *this -= One(); }

    // Divides by the int directly, so b = 0 gives 0. Ratio(1, 3) is raw 1431655765, with 16 more
    // bits than the Fix32 version.
    static constexpr Fix64 Ratio(int a, int b) { return Fix64(a) / b; }
    static constexpr Fix64 Ratio10(int a) { return Ratio(a, 10); }
    static constexpr Fix64 Ratio100(int a) { return Ratio(a, 100); }
    static constexpr Fix64 Ratio1000(int a) { return Ratio(a, 1000); }
    // Rounds down like Fix32::Div2, so it differs from `/ 2` for negative odd raw values.
    static constexpr Fix64 Div2(Fix64 a) { return FromRaw(a.m_rawValue >> 1); }

    // The shift leaves 32 significant bits, so the cast to int loses nothing.
    static constexpr int FloorToInt(Fix64 a) { return static_cast<int>(a.m_rawValue >> 32); }
    static constexpr int CeilToInt(Fix64 a) { return static_cast<int>(Raw::Add(a.m_rawValue, RawOne - 1) >> 32); }
    // Halves go up, as in Fix32. Close to MaxValue the sum wraps around and gives the lowest int.
    static constexpr int RoundToInt(Fix64 a) { return static_cast<int>(Raw::Add(a.m_rawValue, RawOne / 2) >> 32); }
    static constexpr Fix64 Floor(Fix64 a) { return FromRaw(a.m_rawValue & ~(RawOne - 1)); }
    static constexpr Fix64 Ceil(Fix64 a) { return Floor(FromRaw(Raw::Add(a.m_rawValue, RawOne - 1))); }
    static constexpr Fix64 Round(Fix64 a) { return Floor(FromRaw(Raw::Add(a.m_rawValue, RawOne / 2))); }
    static constexpr Fix64 Fract(Fix64 a) { return FromRaw(a.m_rawValue & (RawOne - 1)); }
    // As in Fix32, MinValue has no positive counterpart and stays negative.
    static constexpr Fix64 Abs(Fix64 a) { return a.m_rawValue < 0 ? -a : a; }
    static constexpr Fix64 Nabs(Fix64 a) { return a.m_rawValue < 0 ? a : -a; }
    static constexpr int Sign(Fix64 a) { return (a.m_rawValue > 0) - (a.m_rawValue < 0); }
    static constexpr Fix64 Min(Fix64 a, Fix64 b) { return a < b ? a : b; }
    static constexpr Fix64 Max(Fix64 a, Fix64 b) { return a > b ? a : b; }
    // Checks the upper bound first, so `max` wins for a large value even if the bounds are
    // swapped.
    static constexpr Fix64 Clamp(Fix64 a, Fix64 min, Fix64 max) { return a > max ? max : a < min ? min : a; }
    // Returns exactly `a` for t = 0 and exactly `b` for t = 1. Other values of t outside that
    // range extrapolate.
    static constexpr Fix64 Lerp(Fix64 a, Fix64 b, Fix64 t) { return (One() - t) * a + t * b; }
    static constexpr Fix64 RadToDeg(Fix64 a) { return a * FromRaw(246083499198); }
    // 180 degrees give raw 13493037600, which is 105 steps less than Pi.
    static constexpr Fix64 DegToRad(Fix64 a) { return a * FromRaw(74961320); }

    static Fix64 Sqrt(Fix64 a);
    static Fix32 Sqrt32(Fix64 a);  // the same as Fix32(Sqrt(a)), in half the time
    static Fix64 Sin(Fix64 a);
    static Fix64 Cos(Fix64 a) { return Sin(a + PiHalf()); }
    static Fix64 Atan2(Fix64 y, Fix64 x);
    static Fix64 Pow(Fix64 a, Fix64 b);

    // No rule of the game uses these functions; they only complete the class. Their results are close to the true
    // value, but not always the nearest one.
    static constexpr Fix64 Div(Fix64 a, Fix64 b) { return a / b; }
    static Fix64 SqrtPrecise(Fix64 a) { return Sqrt(a); }
    // The reciprocal of 0 is MaxValue here, but 0 in Fix32.
    static constexpr Fix64 Rcp(Fix64 a) { return One() / a; }
    static Fix64 RSqrt(Fix64 a);
    static Fix64 Exp(Fix64 a);
    static Fix64 Exp2(Fix64 a) { return Pow(Two(), a); }
    static Fix64 Log(Fix64 a);  // returns 0 if the logarithm is undefined
    static Fix64 Log2(Fix64 a);
    static Fix64 Tan(Fix64 a);
    static Fix64 Asin(Fix64 a);
    static Fix64 Acos(Fix64 a) { return PiHalf() - Asin(a); }
    static Fix64 Atan(Fix64 a) { return Atan2(a, One()); }
    GUSHMERE_COARSE(Fix64, Fast)
    GUSHMERE_COARSE(Fix64, Fastest)

    std::string ToString() const;
    GUSHMERE_SHOW(m_rawValue)
};

// Shifting out 16 fraction bits rounds down, and the cast then drops the upper bits: 32768 becomes
// -32768.
constexpr Fix32::Fix32(Fix64 value) : m_rawValue(static_cast<int32_t>(value.m_rawValue >> 16)) {}
constexpr Fix64 Fix32::Mul64(Fix32 a, Fix32 b) { return Fix64::FromRaw(int64_t{a.m_rawValue} * b.m_rawValue); }

// Returns the nearest Fix32. Values outside its range give the lowest or the highest one.
constexpr Fix32 Narrow(Fix64 value) {
    // Adding half a Fix32 step makes the rounding down of the constructor round to the nearest
    // value; ties go up. Clamping comes first, so that the constructor can't wrap around.
    return Fix32(Fix64::Clamp(value, Fix64(Fix32::MinValue()), Fix64(Fix32::MaxValue())) + Fix64::FromRaw(1 << 15));
}

#undef GUSHMERE_COARSE

// Adds up the items, or what `selector` returns for each, in their order. Overflow wraps around.
template <class Number, class Items>
constexpr Number Sum(const Items& items) {
    // Relies on `Number` starting at zero by default, as Fix32 and Fix64 do; a plain int would be
    // uninitialized. Empty lists thus give zero.
    Number total;
    for (const auto& item : items) total += item;
    return total;
}
template <class Number, class Items, class Selector>
constexpr Number Sum(const Items& items, Selector selector) {
    Number total;
    // `selector` may return another type that `Number` can add, such as Fix32 for a total in
    // Fix64, which then has more room.
    for (const auto& item : items) total += selector(item);
    return total;
}

// Returns the numbers with these raw values. ToFix32, ToFix64 and their List forms are the names that rule tools use.
template <class Number>
constexpr auto FromRawItems = [](const auto& items) {
    std::vector<Number> numbers;
    // The items are raw values, not whole numbers: 65536 becomes 1 as a Fix32.
    for (const auto& item : items) numbers.push_back(Number::FromRaw(item));
    return numbers;
};
inline constexpr auto ToFix32 = FromRawItems<Fix32>, ToFix32List = ToFix32;
inline constexpr auto ToFix64 = FromRawItems<Fix64>, ToFix64List = ToFix64;

}  // namespace Gushmere
