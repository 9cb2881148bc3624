#include <array>
#include <bit>

#include "core/maths/Fix.hpp"
#include "core/maths/Wide.hpp"

// The faster forms use one short polynomial each, in integer arithmetic, so that they too give the same results on
// every machine. The largest errors, besides the last bit of the type:
//
//   |                          | Fast  | Fastest |
//   | ------------------------ | ----- | ------- |
//   | Sqrt, RSqrt (relative)   | 2^-25 | 2^-13   |
//   | Exp2 (relative)          | 2^-23 | 2^-13   |
//   | Log2, Log                | 2^-23 | 2^-13   |
//   | Sin, Cos                 | 2^-24 | 2^-12   |
//   | Atan2, Atan, Asin, Acos  | 2^-20 | 2^-11   |
//
// Div and Rcp are the exact ones, since nothing is faster than the processor's division. Tan is the quotient of Sin and
// Cos. Exp and Pow have the error of Exp2, plus the logarithm's error multiplied by the exponent.
namespace Gushmere {
namespace Coarse {
namespace {

using Exact::Int128;
using Exact::MulHigh;

struct Fast {
    static constexpr int Steps = 2;  // steps of Newton's method; each doubles the number of exact bits
    static constexpr std::array<int64_t, 6> Exp2{536870872, 372133723, 128931491, 29971526, 4826115, 1008016};
    static constexpr std::array<int64_t, 9> Log2{23,        774537016, -387154904, 256873522, -186051834,
                                                 129069245, -72975188, 27452576,   -4879566};
    static constexpr std::array<int64_t, 5> Sin{843314853, -346799154, 42783204, -2509419, 81432};
    static constexpr std::array<int64_t, 7> Atan{536870599, -178923040, 106769241, -72542938,
                                                 45287253,  -20102045,  4298672};
};
struct Fastest {
    static constexpr int Steps = 1;
    static constexpr std::array<int64_t, 4> Exp2{536830764, 373572786, 121368883, 41889094};
    static constexpr std::array<int64_t, 5> Log2{47026, 771861658, -362357169, 171089496, -43817123};
    static constexpr std::array<int64_t, 3> Sin{843241521, -345463944, 39166670};
    static constexpr std::array<int64_t, 4> Atan{536769161, -175136542, 84111947, -24188888};
};

// Evaluates a polynomial. Coefficients and result have 29 fraction bits, x has 32.
template <size_t Size>
int64_t Sum(const std::array<int64_t, Size>& coefficients, uint32_t x) {
    int64_t sum = coefficients.back();
    for (size_t i = Size - 1; i-- > 0;) sum = coefficients[i] + ((sum * int64_t{x}) >> 32);
    return sum;
}

constexpr int64_t Signed(uint64_t magnitude, bool negative) {
    return static_cast<int64_t>(negative ? uint64_t{0} - magnitude : magnitude);
}
// Multiplies by 2^places and saturates.
constexpr uint64_t Shift(uint64_t value, int64_t places) {
    if (places < 0) return places <= -64 ? 0 : ((value >> (-places - 1)) + 1) >> 1;
    return value == 0 || places < std::countl_zero(value) ? value << (places & 63) : INT64_MAX;
}

// Splits a value into Mantissa * 2^Places, where the mantissa's top bit is set.
struct Parts {
    explicit Parts(uint64_t value) {
        const int shift = std::countl_zero(value);
        Mantissa = static_cast<uint32_t>((value << shift) >> 32);
        Places = 32 - shift;
    }
    uint32_t Mantissa;
    int Places;
};

// Returns the square root of value * 2^bits or, if `inverse` is set, 2^(2 * bits) divided by that root.
template <class Speed>
uint64_t Root(uint64_t value, int bits, bool inverse) {
    // Splits value * 2^bits into a power of 4, whose root is exact, and a mantissa between 1/4 and 1 with 32 fraction
    // bits.
    const int shift = std::countl_zero(value);
    const bool odd = ((64 - shift + bits) & 1) != 0;
    const auto mantissa = static_cast<uint32_t>((value << shift) >> (odd ? 33 : 32));
    const int places = (64 - shift + bits + (odd ? 1 : 0)) / 2;
    constexpr std::array<int64_t, 4> start{835471210, -1586694062, 1672333518, -654565145};
    auto root = static_cast<uint64_t>(Sum(start, mantissa)) << 2;  // 1 / sqrt(4 * mantissa), 31 fraction bits
    for (int i = 0; i < Speed::Steps; ++i) {
        const uint64_t square = (root * root) >> 31;
        const uint64_t product = (square * mantissa) >> 30;  // 31 fraction bits
        root = (root * ((uint64_t{3} << 31) - product)) >> 32;
    }
    if (inverse) return Shift(root, 2 * bits - places - 30);
    return Shift((root * mantissa) >> 31, places - 31);
}

// Returns 2^exponent. Argument and result have 32 fraction bits.
template <class Speed>
int64_t Exp2Of(int64_t exponent) {
    const int64_t whole = exponent >> 32;
    const auto power = static_cast<uint64_t>(Sum(Speed::Exp2, static_cast<uint32_t>(exponent)));
    return static_cast<int64_t>(Shift(power, whole + 3));
}
template <class Speed>
int64_t Log2Of(int64_t value) {  // argument and result have 32 fraction bits
    const Parts parts(static_cast<uint64_t>(value));
    return (int64_t{parts.Places} - 1) * (int64_t{1} << 32) + Sum(Speed::Log2, parts.Mantissa << 1) * 8;
}
int64_t Product(int64_t a, int64_t b) {  // saturates, unlike the operators of Fix32 and Fix64
    const Int128 product = (Int128{a} * b) >> 32;
    return product > INT64_MAX ? INT64_MAX : product < INT64_MIN ? INT64_MIN : static_cast<int64_t>(product);
}

template <class Speed>
int64_t SinOf(int64_t angle) {
    constexpr uint64_t perTurn = 0x28be60db9391054a;  // 2^64 / (2 Pi)
    const auto turn = static_cast<uint32_t>(MulHigh(Raw::Magnitude(angle), perTurn));
    uint32_t x = turn << 2;  // the position within the quarter turn, with 32 fraction bits
    if ((turn >> 30 & 1) != 0) x = ~x;
    const auto square = static_cast<uint32_t>((uint64_t{x} * x) >> 32);
    const uint64_t sine = (static_cast<uint64_t>(Sum(Speed::Sin, square)) * x) >> 29;
    return Signed(sine, (angle < 0) != (turn >> 31 != 0));
}

template <class Speed>
int64_t AngleOf(Fix64 y, Fix64 x) {
    if (y == 0 && x >= 0) return 0;
    const bool steep = Raw::Magnitude(y.m_rawValue) > Raw::Magnitude(x.m_rawValue);
    const uint64_t slope = Raw::Magnitude((steep ? x / y : y / x).m_rawValue);
    const auto tangent = static_cast<uint32_t>(slope > UINT32_MAX ? UINT32_MAX : slope);
    const auto square = static_cast<uint32_t>((uint64_t{tangent} * tangent) >> 32);
    int64_t angle = (Sum(Speed::Atan, square) * int64_t{tangent}) >> 29;
    if (steep) angle = Fix64::PiHalf().m_rawValue - angle;
    if (x < 0) angle = Fix64::Pi().m_rawValue - angle;
    return y < 0 ? -angle : angle;
}

constexpr int64_t ln2 = 2977044472;     // 32 fraction bits
constexpr int64_t perLn2 = 6196328019;  // 1 / ln 2 with 32 fraction bits

}  // namespace
}  // namespace Coarse

#define GUSHMERE_COARSE_64(Speed)                                                                               \
    Fix64 Fix64::Div##Speed(Fix64 a, Fix64 b) { return a / b; }                                                 \
    Fix64 Fix64::Rcp##Speed(Fix64 a) { return Div##Speed(One(), a); }                                           \
    Fix64 Fix64::Sqrt##Speed(Fix64 a) {                                                                         \
        if (a.m_rawValue <= 0) return Zero();                                                                   \
        return FromRaw(                                                                                         \
            static_cast<int64_t>(Coarse::Root<Coarse::Speed>(static_cast<uint64_t>(a.m_rawValue), 32, false))); \
    }                                                                                                           \
    Fix64 Fix64::RSqrt##Speed(Fix64 a) {                                                                        \
        if (a.m_rawValue <= 0) return MaxValue();                                                               \
        return FromRaw(                                                                                         \
            static_cast<int64_t>(Coarse::Root<Coarse::Speed>(static_cast<uint64_t>(a.m_rawValue), 32, true)));  \
    }                                                                                                           \
    Fix64 Fix64::Exp2##Speed(Fix64 a) { return FromRaw(Coarse::Exp2Of<Coarse::Speed>(a.m_rawValue)); }          \
    Fix64 Fix64::Exp##Speed(Fix64 a) {                                                                          \
        return FromRaw(Coarse::Exp2Of<Coarse::Speed>(Coarse::Product(a.m_rawValue, Coarse::perLn2)));           \
    }                                                                                                           \
    Fix64 Fix64::Log2##Speed(Fix64 a) {                                                                         \
        return a.m_rawValue <= 0 ? Zero() : FromRaw(Coarse::Log2Of<Coarse::Speed>(a.m_rawValue));               \
    }                                                                                                           \
    Fix64 Fix64::Log##Speed(Fix64 a) { return Log2##Speed(a) * FromRaw(Coarse::ln2); }                          \
    Fix64 Fix64::Pow##Speed(Fix64 a, Fix64 b) {                                                                 \
        if (a.m_rawValue <= 0) return Zero();                                                                   \
        return FromRaw(Coarse::Exp2Of<Coarse::Speed>(                                                           \
            Coarse::Product(Coarse::Log2Of<Coarse::Speed>(a.m_rawValue), b.m_rawValue)));                       \
    }                                                                                                           \
    Fix64 Fix64::Sin##Speed(Fix64 a) { return FromRaw(Coarse::SinOf<Coarse::Speed>(a.m_rawValue)); }            \
    Fix64 Fix64::Tan##Speed(Fix64 a) { return Div##Speed(Sin##Speed(a), Cos##Speed(a)); }                       \
    Fix64 Fix64::Atan2##Speed(Fix64 y, Fix64 x) { return FromRaw(Coarse::AngleOf<Coarse::Speed>(y, x)); }       \
    Fix64 Fix64::Asin##Speed(Fix64 a) { return Atan2##Speed(a, Sqrt##Speed(One() - a * a)); }                   \
    Fix64 Fix64::Acos##Speed(Fix64 a) { return PiHalf() - Asin##Speed(a); }

// Defines the faster functions of Fix32. They call those of Fix64 and limit the results to the range of Fix32.
#define GUSHMERE_COARSE_32(Speed)                                                                           \
    Fix32 Fix32::Div##Speed(Fix32 a, Fix32 b) { return a / b; }                                             \
    Fix32 Fix32::Rcp##Speed(Fix32 a) { return Div##Speed(One(), a); }                                       \
    Fix32 Fix32::Sqrt##Speed(Fix32 a) { return Narrow(Fix64::Sqrt##Speed(Fix64(a))); }                      \
    Fix32 Fix32::RSqrt##Speed(Fix32 a) { return Narrow(Fix64::RSqrt##Speed(Fix64(a))); }                    \
    Fix32 Fix32::Exp2##Speed(Fix32 a) { return Narrow(Fix64::Exp2##Speed(Fix64(a))); }                      \
    Fix32 Fix32::Exp##Speed(Fix32 a) { return Narrow(Fix64::Exp##Speed(Fix64(a))); }                        \
    Fix32 Fix32::Log2##Speed(Fix32 a) { return Narrow(Fix64::Log2##Speed(Fix64(a))); }                      \
    Fix32 Fix32::Log##Speed(Fix32 a) { return Narrow(Fix64::Log##Speed(Fix64(a))); }                        \
    Fix32 Fix32::Pow##Speed(Fix32 a, Fix32 b) { return Narrow(Fix64::Pow##Speed(Fix64(a), Fix64(b))); }     \
    Fix32 Fix32::Sin##Speed(Fix32 a) { return Narrow(Fix64::Sin##Speed(Fix64(a))); }                        \
    Fix32 Fix32::Tan##Speed(Fix32 a) { return Narrow(Fix64::Tan##Speed(Fix64(a))); }                        \
    Fix32 Fix32::Atan2##Speed(Fix32 y, Fix32 x) { return Narrow(Fix64::Atan2##Speed(Fix64(y), Fix64(x))); } \
    Fix32 Fix32::Asin##Speed(Fix32 a) { return Narrow(Fix64::Asin##Speed(Fix64(a))); }                      \
    Fix32 Fix32::Acos##Speed(Fix32 a) { return Narrow(Fix64::Acos##Speed(Fix64(a))); }

GUSHMERE_COARSE_64(Fast)
GUSHMERE_COARSE_64(Fastest)

GUSHMERE_COARSE_32(Fast)
GUSHMERE_COARSE_32(Fastest)

}  // namespace Gushmere
