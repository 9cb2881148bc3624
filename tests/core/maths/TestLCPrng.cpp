/*
 * Checks the linear congruential generator with exact seeds. At creates a generator whose first
 * number derives directly from the given seed, so half and last make that number the middle or the
 * top of a range. Where the number of steps matters, a second generator is advanced by hand and
 * compared, because callers that share a generator depend on it.
 */
#include <array>
#include <stdexcept>

#include "core/maths/LCPrng.hpp"
#include "core/maths/TMath.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;

namespace {
LCPrng At(uint64_t seed) { return LCPrng::GushmereClassic(seed); }
// The classic generator counts modulo 2^24 = 16777216, so these two seeds stand for the fractions
// 0.5 and just below 1.
constexpr uint64_t half = 8388608;
constexpr uint64_t last = 16777215;
}  // namespace

TEST_CASE("The generator advances its state before each number") {
    LCPrng random = At(0);
    CHECK(random.NextULong() == 0);
    // The number returned was the old seed 0. The step multiplies that by the factor and adds
    // 12820163.
    CHECK(random.Seed == 12820163);
    CHECK(At(16777216 + 5).Seed == 5);
    CHECK(LCPrng::GushmereClassic(-1).Seed == last);

    CHECK(At(half).GetFix32() == Fix32::Half());
    CHECK(At(half).Range(Fix32(10), Fix32(20)) == 15);
    CHECK(At(half).Range(Fix64(10), Fix64(20)) == 15);
    CHECK(At(half).Range(10.0f, 20.0f) == 15.0f);
    // Both bounds are possible results, unlike in most random functions for integers.
    CHECK(At(last).IntRange(0.0f, 4.0f) == 4);
    CHECK(At(0).IntRange(0.0f, 4.0f) == 0);
    // Fractions of the bounds are dropped, so the results run from 2 to 4.
    CHECK(At(0).IntRange(Fix32(2.5), Fix32(4.7)) == 2);
    CHECK(At(last).IntRange(Fix32(2.5), Fix32(4.7)) == 4);
}

TEST_CASE("A random integer never exceeds the upper bound") {
    // In single precision, these random numbers are rounded up to the next whole number. The result must not exceed the
    // upper bound.
    CHECK(At(last).IntRange(4.0f, 4.0f) == 4);
    CHECK(At(last).IntRange(1000.0f, 1002.0f) == 1002);
}

TEST_CASE("Choosing takes two steps, or none if there is no choice") {
    const std::vector<int> list = {7, 8, 9};
    LCPrng random = At(last);
    LCPrng twice = random;
    twice.Next();
    twice.Next();
    CHECK(random.ChooseFromList(list) == 9);
    CHECK(random == twice);
    CHECK(At(last).ChooseFromArray(std::array{7, 8, 9}) == 9);
    random = At(3);
    // An empty list gives a default value and leaves the seed alone.
    CHECK(random.ChooseFromList(std::vector<int>{}) == 0);
    CHECK(random.Seed == 3);

    // SetSeed accepts any number, even one beyond the generator's modulus, and ignores its sign.
    random.SetSeed(-20000000);
    CHECK(random.Seed == 20000000);
    // The seed is about 1.19 times the modulus. Choosing must still end within the list.
    CHECK(random.ChooseFromList(list) == 9);
    random.SetSeed(20000000);
    CHECK(random.ChooseFromArray(list) == 9);
}

TEST_CASE("Distributed values keep their minimum and mean") {
    LCPrng random = At(4711);
    const std::vector<Fix32> values = random.DistributedArray(Fix32(2), Fix32(5), 4);
    // The four values add up to 4 * 5 = 20, and the smallest of them is exactly 2.
    CHECK(TMath::Min(values) == 2);
    CHECK(TMath::Mean(values).Double() == doctest::Approx(5).epsilon(0.001));
    LCPrng four = At(4711);
    for (int i = 0; i < 4; ++i) four.Next();
    CHECK(random == four);
    // A single value is the minimum itself, so the mean of 5 cannot be kept.
    CHECK(random.DistributedArray(Fix64(2), Fix64(5), 1) == std::vector{Fix64(2)});
    CHECK(random.DistributedArray(2.0f, 5.0f, 0).empty());
}

TEST_CASE("Generators with other parameters") {
    CHECK(LCPrng(uint64_t{3}, uint64_t{1}, uint64_t{10}, uint64_t{25}).Seed == 5);
    // Signs are dropped before the seed is reduced: 25 modulo 10 is 5.
    CHECK(LCPrng(-3, 1, -10, -25).Seed == 5);
    CHECK_THROWS_AS(LCPrng(uint64_t{3}, uint64_t{1}, uint64_t{1} << 31, uint64_t{0}), std::invalid_argument);
    LCPrng odd(3, 1, 10, 5);
    odd.Next();
    // 3 * 5 + 1 = 16, which modulo 10 is 6. With the modulus 0 below, the 16 stays as it is.
    CHECK(odd.Seed == 6);
    LCPrng unreduced(3, 1, 0, 5);
    unreduced.Next();
    CHECK(unreduced.Seed == 16);
}
