#pragma once
#include <array>
#include <cstdint>

// Slow, exact arithmetic with 192 fraction bits for the fixed-point functions. It is used only if a fast 64-bit result
// is too close to the middle between two representable values to be rounded safely.
namespace Gushmere::Exact {

__extension__ using UInt128 = unsigned __int128;
__extension__ using Int128 = __int128;

constexpr uint64_t MulHigh(uint64_t a, uint64_t b) { return static_cast<uint64_t>((UInt128{a} * b) >> 64); }

// A non-negative number: part 3 is the integer, parts 2 to 0 the fraction. Results are truncated, not rounded.
struct Wide {
    std::array<uint64_t, 4> Part{};

    static constexpr Wide One() { return {{0, 0, 0, 1}}; }
    static constexpr Wide HalfPi() { return {{0x52049c1114cf98e8, 0x898cc51701b839a2, 0x921fb54442d18469, 1}}; }
    static constexpr Wide Ln2() { return {{0x40f343267298b62d, 0xc9e3b39803f2f6af, 0xb17217f7d1cf79ab, 0}}; }

    constexpr bool IsZero() const { return (Part[0] | Part[1] | Part[2] | Part[3]) == 0; }
    friend constexpr bool operator==(const Wide&, const Wide&) = default;
    friend constexpr bool operator<(const Wide& a, const Wide& b) {
        for (size_t i = 4; i-- > 0;) {
            if (a.Part[i] != b.Part[i]) return a.Part[i] < b.Part[i];
        }
        return false;
    }
    friend constexpr Wide operator+(const Wide& a, const Wide& b) {
        Wide sum;
        UInt128 carry = 0;
        for (size_t i = 0; i < 4; ++i) {
            carry += UInt128{a.Part[i]} + b.Part[i];
            sum.Part[i] = static_cast<uint64_t>(carry);
            carry >>= 64;
        }
        return sum;
    }
    friend constexpr Wide operator-(const Wide& a, const Wide& b) {
        Wide difference;
        uint64_t borrow = 0;
        for (size_t i = 0; i < 4; ++i) {
            const UInt128 part = UInt128{a.Part[i]} - b.Part[i] - borrow;
            difference.Part[i] = static_cast<uint64_t>(part);
            borrow = static_cast<uint64_t>(part >> 64) & 1;
        }
        return difference;
    }
    friend constexpr Wide operator*(const Wide& a, const Wide& b) {
        std::array<uint64_t, 8> product{};
        for (size_t i = 0; i < 4; ++i) {
            uint64_t carry = 0;
            for (size_t k = 0; k < 4; ++k) {
                const UInt128 part = UInt128{a.Part[i]} * b.Part[k] + product[i + k] + carry;
                product[i + k] = static_cast<uint64_t>(part);
                carry = static_cast<uint64_t>(part >> 64);
            }
            product[i + 4] = carry;
        }
        return {{product[3], product[4], product[5], product[6]}};
    }
    friend constexpr Wide operator/(const Wide& a, uint64_t divisor) {
        Wide quotient;
        uint64_t rest = 0;
        for (size_t i = 4; i-- > 0;) {
            const UInt128 part = (UInt128{rest} << 64) | a.Part[i];
            quotient.Part[i] = static_cast<uint64_t>(part / divisor);
            rest = static_cast<uint64_t>(part % divisor);
        }
        return quotient;
    }
    // Returns a * factor / 2^shift, for shifts from 0 to 63.
    static constexpr Wide Scaled(const Wide& a, uint64_t factor, int shift) {
        std::array<uint64_t, 5> product{};
        uint64_t carry = 0;
        for (size_t i = 0; i < 4; ++i) {
            const UInt128 part = UInt128{a.Part[i]} * factor + carry;
            product[i] = static_cast<uint64_t>(part);
            carry = static_cast<uint64_t>(part >> 64);
        }
        product[4] = carry;
        Wide result;
        for (size_t i = 0; i < 4; ++i)
            result.Part[i] = static_cast<uint64_t>(((UInt128{product[i + 1]} << 64) | product[i]) >> shift);
        return result;
    }
};

// Returns the binary logarithm of a mantissa from 1 to 2, which has 63 fraction bits.
inline Wide Log2(uint64_t mantissa) {
    Wide power{{0, 0, mantissa << 1, mantissa >> 63}};
    Wide result;
    for (int bit = 1; bit <= 190; ++bit) {
        power = power * power;
        if (power.Part[3] < 2) continue;
        power = Wide::Scaled(power, 1, 1);
        result.Part[static_cast<size_t>(2 - (bit - 1) / 64)] |= uint64_t{1} << (63 - (bit - 1) % 64);
    }
    return result;
}

// Returns 2 to the power of a fraction.
inline Wide Exp2(const Wide& fraction) {
    const Wide exponent = fraction * Wide::Ln2();
    Wide sum = Wide::One();
    Wide term = Wide::One();
    for (uint64_t n = 1; !term.IsZero(); ++n) {
        term = term * exponent / n;
        sum = sum + term;
    }
    return sum;
}

struct SinCos {
    Wide Sin;
    Wide Cos;
    bool SinNegative = false;
    bool CosNegative = false;
};

inline SinCos SinCosOf(const Wide& angle) {
    constexpr Wide perHalfPi{{0xdb6295993c439041, 0xfc2757d1f534ddc0, 0xa2f9836e4e441529, 0}};  // 2 / Pi
    const uint64_t quarters = (angle * perHalfPi).Part[3];
    const Wide rest = angle - Wide::Scaled(Wide::HalfPi(), quarters, 0);
    const Wide square = rest * rest;
    Wide sin, cos, sinTerm = rest, cosTerm = Wide::One();
    for (uint64_t n = 1; !cosTerm.IsZero() || !sinTerm.IsZero(); n += 2) {
        const bool plus = n % 4 == 1;
        sin = plus ? sin + sinTerm : sin - sinTerm;
        cos = plus ? cos + cosTerm : cos - cosTerm;
        cosTerm = cosTerm * square / (n * (n + 1));
        sinTerm = sinTerm * square / ((n + 1) * (n + 2));
    }
    switch (quarters % 4) {
        case 0:
            return {sin, cos, false, false};
        case 1:
            return {cos, sin, false, true};
        case 2:
            return {sin, cos, true, true};
        default:
            return {cos, sin, true, false};
    }
}

}  // namespace Gushmere::Exact
