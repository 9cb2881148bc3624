/*
 * Pins down the fixed-point types Fix32 and Fix64. Hand-computed raw values cover rounding,
 * overflow and undefined operations, and random inputs are compared with exact integer arithmetic
 * or long double references. Samples supplies those inputs; a test that needs them creates its own
 * generator with the same initial state, so the tests do not influence each other. A checksum over
 * many results reveals differences between processors, while the coarser functions only have to
 * reach a given number of correct bits.
 */
#include <cmath>
#include <limits>
#include <vector>

#include "core/maths/DeterminismTest.hpp"
#include "core/maths/Fix.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;

TEST_CASE("Fixed-point products round down, quotients towards zero, and sums wrap around") {
    CHECK(Fix32(1.5) * Fix32(1.5) == Fix32(2.25));
    // The exact product is half a raw unit below zero. Rounding down gives -1, where rounding
    // towards zero would give 0.
    CHECK((Fix32(-0.5) * Fix32::FromRaw(1)).m_rawValue == -1);
    // 10 / 3 * 65536 is 218453.33, and the fraction is dropped.
    CHECK((Fix32(10) / Fix32(3)).m_rawValue == 218453);
    CHECK(Fix32(-7) / Fix32(2) == Fix32(-3.5));
    CHECK(Fix32(5) / Fix32::Zero() == Fix32::Zero());
    // The minimum is a special case as a divisor: the result is zero, although 5 / -32768 would be
    // -10 in raw units.
    CHECK(Fix32(5) / Fix32::MinValue() == Fix32::Zero());
    CHECK(Fix32(5) / 0 == Fix32::Zero());
    CHECK((Fix32::FromRaw(-3) / 2).m_rawValue == -1);
    // The positive counterpart of the minimum does not fit, so the negation wraps around to the
    // minimum itself.
    CHECK(Fix32::MinValue() / -1 == Fix32::MinValue());
    CHECK(Fix32::MaxValue() + Fix32::FromRaw(1) == Fix32::MinValue());

    // Unlike Fix32, which returns zero, Fix64 returns its maximum for a division by zero, whatever
    // the sign of the dividend.
    CHECK(Fix64::One() / Fix64::Zero() == Fix64::MaxValue());
    CHECK(Fix64::Neg1() / Fix64::Zero() == Fix64::MaxValue());
    CHECK((Fix64::Neg1() / Fix64(3)).m_rawValue == -1431655765);
    CHECK((Fix64::FromRaw(-1) * Fix64::Half()).m_rawValue == -1);
    CHECK(Fix64(123456) * Fix64(-789) == Fix64(-97406784));
    CHECK(Fix64::MinValue() / -1 == Fix64::MinValue());
    CHECK(Fix64::Ratio(INT32_MIN, -1) == Fix64::MinValue());
    CHECK(Fix64::Ratio(-3, 2) == Fix64(-1.5));
    CHECK(Fix64::MaxValue() % Fix64::Zero() == Fix64::MaxValue());
    // ToFix32 takes the integers as raw values: 98304 / 65536 is 1.5.
    CHECK(ToFix32(std::vector{98304, -1}) == std::vector{Fix32(1.5), Fix32::FromRaw(-1)});
}

TEST_CASE("Numbers round as each conversion specifies") {
    CHECK(Fix32::FloorToInt(Fix32(-0.5)) == -1);
    CHECK(Fix32::CeilToInt(Fix32(-0.5)) == 0);
    // Halves are rounded up, not away from zero: 0.5 becomes 1, -0.5 becomes 0 and -1.5 becomes
    // -1.
    CHECK(Fix32::RoundToInt(Fix32(0.5)) == 1);
    CHECK(Fix32::RoundToInt(Fix32(-0.5)) == 0);
    CHECK(Fix32::Round(Fix32(-1.5)) == -1);
    // The fraction is measured from the next lower whole number, so it is not negative: -0.25 -
    // (-1) is 0.75.
    CHECK(Fix32::Fract(Fix32(-0.25)) == Fix32(0.75));
    CHECK(Fix32::Abs(Fix32::MinValue()) == Fix32::MinValue());
    CHECK(Fix32(0.1).m_rawValue == 6553);
    CHECK(Fix32(1e10) == Fix32::MaxValue());
    CHECK(Fix32(-1e10) == Fix32::MinValue());
    // Finite doubles saturate on their own side, but a float's positive infinity ends up at the
    // minimum.
    CHECK(Fix32(std::numeric_limits<float>::infinity()) == Fix32::MinValue());
    CHECK(Fix32(std::nan("")) == Fix32::Zero());
    // Narrowing a Fix64 wraps around instead of saturating: 40000 becomes 40000 - 65536 = -25536.
    CHECK(Fix32(Fix64(40000)) < 0);
    // 2^24 + 1 is the first whole number that a float cannot hold. The expected result is what
    // rounding to single precision gives.
    CHECK(Fix64::FromLong(16777217) == Fix64(16777216));
    CHECK(Fix64(0.9).m_rawValue == 3865470566);
    // If the bounds are in the wrong order, the upper one wins. TMath::Clamp decides the other
    // way.
    CHECK(Fix32::Clamp(Fix32(5), Fix32(10), Fix32(0)) == 0);
}

namespace {

// Generates numbers of all magnitudes, always the same ones.
struct Samples {
    // The state must not be zero, because the shifts and xors in Next would then return zero
    // forever.
    uint64_t State = 88172645463325252;
    uint64_t Next() {
        State ^= State << 13;
        State ^= State >> 7;
        State ^= State << 17;
        return State;
    }
    template <class Int>
    Int Draw() {
        // Takes the highest bits of the random number, for example the upper 32 of 64 for an
        // int32_t.
        const auto value = static_cast<Int>(Next() >> (64 - 8 * sizeof(Int)));
        // A second random number selects a shift from 0 to one less than the width, so small
        // magnitudes are as well represented as large ones. Signed values keep their sign, since a
        // negative number shifted right stays at -1 or below.
        return static_cast<Int>(value >> (Next() % (8 * sizeof(Int))));
    }
};

constexpr long double One32 = 65536.0L;

// Returns whether the result is the nearest representable value. If two are equally near, the reference may be wrong,
// so both are accepted.
bool IsNearest(int64_t raw, long double exact) {
    // Leaves room for the error of the reference itself. The relative part matters for large
    // results: near 2^31 raw units the margin grows from 0.000001 to about 0.00002.
    const long double doubt = 1e-6L + std::fabs(exact) * 1e-14L;
    return std::fabs(static_cast<long double>(raw) - exact) <= 0.5L + doubt;
}

}  // namespace

TEST_CASE("Square roots are rounded down exactly") {
    // A raw value has up to 63 bits and is shifted left by 32 below, which needs more than 64
    // bits.
    __extension__ using Wide = unsigned __int128;
    const auto isRoot = [](uint64_t root, Wide square) {
        // The root is rounded down exactly if its square does not exceed the number but the square
        // of the next integer does.
        return Wide{root} * root <= square && Wide{root + 1} * (root + 1) > square;
    };
    Samples samples;
    std::vector<int64_t> raws = {1, 2, 3, 4, INT64_MAX, INT64_MAX - 1, int64_t{1} << 62, (int64_t{1} << 62) - 1};
    for (int i = 0; i < 200000; ++i) raws.push_back(samples.Draw<int64_t>());
    // Grows by about an eighth per step. Without the + 1, the integer division would leave 1 at 1
    // forever.
    for (uint64_t root = 1; root < uint64_t{1} << 31; root = root * 9 / 8 + 1) {
        // The rounded root changes at perfect squares, so their direct neighbours are the hardest
        // inputs. For root 1 this also adds the raw value 0.
        for (const int64_t beside : {-1, 0, 1}) raws.push_back(static_cast<int64_t>(root * root) + beside);
    }
    for (const int64_t raw : raws) {
        const Fix64 root = Fix64::Sqrt(Fix64::FromRaw(raw));
        if (raw <= 0) {
            REQUIRE(root == Fix64::Zero());
            continue;
        }
        // A raw value r stands for r / 2^32, so the raw root is the root of r * 2^32. For r = 4
        // that is the root of 2^34, which is 131072.
        REQUIRE(isRoot(static_cast<uint64_t>(root.m_rawValue), Wide{static_cast<uint64_t>(raw)} << 32));
        REQUIRE(Fix64::Sqrt32(Fix64::FromRaw(raw)) == Fix32(root));
    }
    CHECK(Fix32::Sqrt(Fix32(2)).m_rawValue == 92681);
    CHECK(Fix32::Sqrt(Fix32(-4)) == Fix32::Zero());
}

TEST_CASE("Sines and angles are correctly rounded") {
    Samples samples;
    for (int i = 0; i < 200000; ++i) {
        const auto a = samples.Draw<int32_t>();
        const auto b = samples.Draw<int32_t>();
        REQUIRE(IsNearest(Fix32::Sin(Fix32::FromRaw(a)).m_rawValue, std::sin(a / One32) * One32));
        // Both raw values have the same scale, which cancels out in the quotient, so only the
        // resulting angle has to be scaled.
        REQUIRE(IsNearest(Fix32::Atan2(Fix32::FromRaw(a), Fix32::FromRaw(b)).m_rawValue,
                          std::atan2(static_cast<long double>(a), static_cast<long double>(b)) * One32));
    }
    CHECK(Fix32::Sin(Fix32::PiHalf()) == Fix32::One());
    CHECK(Fix32::Cos(Fix32::Zero()) == Fix32::One());
    CHECK(Fix32::Atan2(Fix32::Zero(), Fix32::Neg1()) == Fix32::Pi());
    CHECK(Fix32::Atan2(Fix32::Zero(), Fix32::Zero()) == Fix32::Zero());
    CHECK(Fix64::Atan2(Fix64::One(), Fix64::One()).m_rawValue == 3373259426);
    // PiHalf is itself rounded, but the sine is so flat there that the nearest result is still
    // exactly 1.
    CHECK(Fix64::Sin(Fix64::PiHalf()) == Fix64::One());
}

TEST_CASE("Powers are correctly rounded and saturate") {
    Samples samples;
    for (int i = 0; i < 100000; ++i) {
        // Clears the sign bit, because std::pow returns NaN for a negative base with a fractional
        // exponent.
        const int32_t a = samples.Draw<int32_t>() & INT32_MAX;
        const auto b = static_cast<int32_t>(samples.Next()) >> 12;  // a random exponent from -8 to 8, as a Fix32
        const int32_t power = Fix32::Pow(Fix32::FromRaw(a), Fix32::FromRaw(b)).m_rawValue;
        // Zero to any power is expected to be zero here, whereas std::pow returns 1 for the
        // exponent 0 and infinity for negative ones.
        const long double exact = a == 0 ? 0 : std::pow(a / One32, b / One32) * One32;
        if (exact >= INT32_MAX) {
            REQUIRE(power == INT32_MAX);
        } else {
            REQUIRE(IsNearest(power, exact));
        }
    }
    // Raw is the expected result times 2^32. A base of 0 or -2 gives zero even where the power is
    // defined, 3^30 exceeds the range and saturates, and 2^-40 is only 1/256 of a raw unit and
    // vanishes.
    struct {
        double Base, Exponent;
        int64_t Raw;
    } const cases[] = {
        {3, 2, int64_t{9} << 32},
        {9, 0.5, int64_t{3} << 32},
        {0.5, -3, int64_t{8} << 32},
        {10, 0, int64_t{1} << 32},
        {0, 0, 0},
        {-2, 2, 0},
        {3, 30, INT64_MAX},
        {2, -40, 0},
        {0.5, 33, 1},                       // halfway between 0 and 1 is rounded up
        {1.0 + 1.0 / 2048, 3, 4301261825},  // the exact result is 4301261824.5, which is rounded up
    };
    for (const auto& test : cases) {
        CAPTURE(test.Base);
        CAPTURE(test.Exponent);
        CHECK(Fix64::Pow(Fix64(test.Base), Fix64(test.Exponent)).m_rawValue == test.Raw);
    }
}

TEST_CASE("All processors compute the same results") {
    Samples samples;
    uint64_t sum = 0;
    // The multiplication makes the sum depend on the order of the results. Neither step loses
    // information, since the factor is odd, so a single differing result is certain to change the
    // final sum.
    const auto mix = [&](int64_t raw) { sum = (sum ^ static_cast<uint64_t>(raw)) * 0x100000001b3; };
    for (int i = 0; i < 20000; ++i) {
        // The inputs are drawn in separate statements because their order must be fixed; the
        // evaluation order of function arguments is not.
        const Fix32 a = Fix32::FromRaw(samples.Draw<int32_t>());
        const Fix32 b = Fix32::FromRaw(samples.Draw<int32_t>());
        const Fix64 c = Fix64::FromRaw(samples.Draw<int64_t>());
        const Fix64 d = Fix64::FromRaw(samples.Draw<int64_t>());
        for (const Fix32 result : {Fix32::Sin(a), Fix32::Atan2(a, b), Fix32::Pow(a, b)}) mix(result.m_rawValue);
        for (const Fix64 result : {Fix64::Sqrt(c), Fix64::Sin(c), Fix64::Atan2(c, d), Fix64::Pow(c, d)}) {
            mix(result.m_rawValue);
        }
    }
    CHECK(sum == 17447102035449468278u);
    CHECK(DeterminismTest::NiceFix64().m_rawValue == 50901924337917);
}

TEST_CASE("The remaining functions are approximately correct") {
    const double x = 0.7;
    CHECK(Fix64::Exp(Fix64(x)).Double() == doctest::Approx(std::exp(x)));
    CHECK(Fix64::Log(Fix64(x)).Double() == doctest::Approx(std::log(x)));
    CHECK(Fix64::Log2(Fix64(0.125)) == Fix64(-3));
    CHECK(Fix64::Tan(Fix64(x)).Double() == doctest::Approx(std::tan(x)));
    CHECK(Fix64::Asin(Fix64(x)).Double() == doctest::Approx(std::asin(x)));
    CHECK(Fix64::Acos(Fix64(x)).Double() == doctest::Approx(std::acos(x)));
    CHECK(Fix64::Atan(Fix64(x)).Double() == doctest::Approx(std::atan(x)));
    CHECK(Fix64::RSqrt(Fix64(4)) == Fix64::Half());
    // e^20 is about 4.9e8, which is too large for Fix32 but not for Fix64. e^30, about 1.1e13, is
    // too large for both.
    CHECK(Fix32::Exp(Fix32(20)) == Fix32::MaxValue());
    CHECK(Fix32::Exp(Fix32(30)) == Fix32::MaxValue());
    CHECK(Fix32::RSqrt(Fix32::Zero()) == Fix32::MaxValue());
}

TEST_CASE("Approximations stay within their documented error") {
    struct Coarse {
        const char* Name;
        double (*True)(double, double);
        Fix64 (*Fast)(Fix64, Fix64);
        Fix64 (*Fastest)(Fix64, Fix64);
        double Least, Most;  // the range of the function's first argument
        bool OfResult;       // whether the error is relative to the result
        // The required precision in bits: 25 means that the error is at most 2^-25.
        int FastBits, FastestBits;
    };
// Expands to two initializers, for the fields Fast and Fastest. The lambdas ignore their second
// argument so that functions of one and two arguments share a pointer type.
#define COARSE(Name) \
    [](Fix64 a, Fix64) { return Fix64::Name##Fast(a); }, [](Fix64 a, Fix64) { return Fix64::Name##Fastest(a); }
#define COARSE2(Name)                                         \
    [](Fix64 a, Fix64 b) { return Fix64::Name##Fast(a, b); }, \
        [](Fix64 a, Fix64 b) { return Fix64::Name##Fastest(a, b); }
    const Coarse table[] = {
        {"Sqrt", [](double a, double) { return std::sqrt(a); }, COARSE(Sqrt), 0.001, 2e9, true, 25, 13},
        {"RSqrt", [](double a, double) { return 1 / std::sqrt(a); }, COARSE(RSqrt), 0.001, 90, true, 25, 13},
        {"Exp2", [](double a, double) { return std::exp2(a); }, COARSE(Exp2), -5, 30, true, 23, 13},
        {"Exp", [](double a, double) { return std::exp(a); }, COARSE(Exp), -5, 20, true, 23, 13},
        {"Log2", [](double a, double) { return std::log2(a); }, COARSE(Log2), 0.001, 2e9, false, 23, 13},
        {"Log", [](double a, double) { return std::log(a); }, COARSE(Log), 0.001, 2e9, false, 23, 13},
        {"Pow", [](double a, double b) { return std::pow(a, b); }, COARSE2(Pow), 0.5, 20, true, 20, 10},
        {"Sin", [](double a, double) { return std::sin(a); }, COARSE(Sin), -1000, 1000, false, 24, 12},
        {"Cos", [](double a, double) { return std::cos(a); }, COARSE(Cos), -1000, 1000, false, 24, 12},
        {"Tan", [](double a, double) { return std::tan(a); }, COARSE(Tan), -1.5, 1.5, true, 20, 11},
        {"Atan2", [](double a, double b) { return std::atan2(a, b); }, COARSE2(Atan2), -90, 90, false, 20, 11},
        {"Atan", [](double a, double) { return std::atan(a); }, COARSE(Atan), -90, 90, false, 20, 11},
        {"Asin", [](double a, double) { return std::asin(a); }, COARSE(Asin), -0.999, 0.999, false, 20, 11},
        {"Acos", [](double a, double) { return std::acos(a); }, COARSE(Acos), -0.999, 0.999, false, 20, 11},
    };
#undef COARSE
#undef COARSE2
    Samples samples;
    for (const Coarse& test : table) {
        CAPTURE(test.Name);
        double fast = 0, fastest = 0;
        for (int i = 0; i < 20000; ++i) {
            const double part = static_cast<double>(samples.Draw<uint32_t>()) / 4294967296.0;
            const Fix64 a(test.Least + (test.Most - test.Least) * part);
            // Second arguments lie between -3 and 3, because 2^31 / 715827882.7 is about 3.
            const Fix64 b(static_cast<double>(samples.Draw<int32_t>()) / 715827882.7);
            // The reference uses the converted inputs, so rounding them to Fix64 does not count as
            // an error.
            const double exact = test.True(a.Double(), b.Double());
            // The negated comparison also skips NaN, for which every ordering comparison is false.
            if (!(std::abs(exact) < 2e9)) continue;
            const double unit = test.OfResult ? std::abs(exact) : 1;
            const auto error = [&](Fix64 result) {
                // One raw unit of deviation is forgiven. Otherwise the resolution of Fix64 would
                // dominate the relative error of small results.
                return std::max(0.0, std::abs(result.Double() - exact) - 1.0 / Fix64::RawOne) / unit;
            };
            fast = std::max(fast, error(test.Fast(a, b)));
            fastest = std::max(fastest, error(test.Fastest(a, b)));
        }
        // The negative logarithm turns the worst error into correct bits: 3e-8 gives 24.99, which
        // fails a demand for 25. An error of zero gives infinity and passes.
        CHECK(-std::log2(fast) >= test.FastBits);
        CHECK(-std::log2(fastest) >= test.FastestBits);
    }
    // If a result is undefined, the fast functions return the same value as the exact ones.
    CHECK(Fix64::DivFast(Fix64::One(), Fix64::Zero()) == Fix64::MaxValue());
    CHECK(Fix32::DivFastest(Fix32::One(), Fix32::Zero()) == Fix32::Zero());
    CHECK(Fix32::SqrtFast(Fix32(-4)) == Fix32::Zero());
    CHECK(Fix32::ExpFastest(Fix32(20)) == Fix32::MaxValue());
    CHECK(Fix64::PowFast(Fix64(2), Fix64::MaxValue()) == Fix64::MaxValue());
    CHECK(Fix32::SqrtFast(Fix32(9)) == Fix32(3));
}
