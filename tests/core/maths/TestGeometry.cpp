/*
 * Checks positions, triangles, matrices, the TMath helpers and the functions that add up
 * collections. Results that are exact in fixed-point are compared for equality, and those that
 * depend on rounded angles go through Near. Several cases fix conventions that callers rely on,
 * such as the direction of angles, the order of matrix elements and the results for empty or
 * degenerate input.
 */
#include <map>
#include <stdexcept>

#include "core/maths/Collections.hpp"
#include "core/maths/Shapes.hpp"
#include "core/maths/TMath.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;

namespace {
// The tolerance is about 65 raw units of a Fix32, enough for the rounding of angles, sines and
// cosines.
bool Near(Fix32 a, double b) { return std::abs(a.Double() - b) < 0.001; }
}  // namespace

TEST_CASE("Distances and rotations of positions") {
    CHECK(GamePosition(3, 4).LengthSquared() == 25);
    CHECK(GamePosition(3, 4).Length() == 5);
    CHECK(GamePosition(-300, 0).DistanceTo({0, 400}) == 500);
    CHECK(GamePosition(0, 0).Normalized() == GamePosition(0, 0));
    CHECK(GamePosition(0, 5).Normalized() == GamePosition(0, 1));
    // The angle points from the argument to the position itself: seen from (0;0), the position
    // (1;0) lies at angle 0. Swapping the two turns the result by Pi.
    CHECK(GamePosition(1, 0).DirectionTo({0, 0}) == 0);
    CHECK(GamePosition(0, 0).DirectionTo({1, 0}) == Fix32::Pi());
    const GamePosition turned = GamePosition(1, 0).Rotated(Fix32::PiHalf());
    CHECK(Near(turned.I, 0));
    CHECK(Near(turned.J, 1));
    CHECK(GamePosition(1, -2).ToString() == "(1;-2)");

    const Triangle triangle = {{0, 0}, {1, 0}, {0, 1}};
    // A third is 21845.33 raw units, rounded down.
    CHECK(triangle.GetMeanPosition() == GamePosition(Fix32::FromRaw(21845), Fix32::FromRaw(21845)));
    CHECK(triangle.ToString() == "<(0;0),(1;0),(0;1)>");
    // Half a turn around (1;1) moves the corner (0;0) to (2;2).
    CHECK(Near(triangle.Rotated(Fix32::Pi(), {1, 1}).P1.I, 2));
}

TEST_CASE("Matrices are inverted, and singular ones result in zero") {
    const TMatrix twice = {Fix32(2), Fix32(0), Fix32(0), Fix32(2)};
    CHECK(twice.Inverse() * GamePosition(4, 6) == GamePosition(2, 3));
    // The determinant is 1 * 4 - 2 * 2 = 0, so there is no inverse.
    const TMatrix singular = {Fix32(1), Fix32(2), Fix32(2), Fix32(4)};
    CHECK(singular.Inverse() * GamePosition(4, 6) == GamePosition(0, 0));
    const TMatrix shear = {Fix32(1), Fix32(3), Fix32(0), Fix32(1)};
    // The elements are given row by row: (1;1) is doubled to (2;2), and the shear then gives I = 2
    // + 3 * 2 = 8 and J = 2.
    CHECK((shear * twice) * GamePosition(1, 1) == GamePosition(8, 2));
}

TEST_CASE("The rounding of small helper functions") {
    // The weight is not limited to 1, so the result may lie beyond the end: 2 + (4 - 2) * 2 = 6.
    CHECK(TMath::Lerp(Fix32(2), Fix32(4), Fix32(2)) == 6);
    CHECK(TMath::Clamp(Fix32(5), Fix32(10), Fix32(0)) == 10);
    CHECK(TMath::Fraction(Fix32(3), Fix32(1), Fix32(5)) == Fix32::Half());
    // An interval without length would mean a division by zero; the result is zero instead.
    CHECK(TMath::Fraction(Fix32(3), Fix32(1), Fix32(1)) == 0);
    CHECK(TMath::Min(std::span<const Fix32>{}) == Fix32::MaxValue());
    CHECK(TMath::Mean(std::vector{Fix32::FromRaw(1), Fix32::FromRaw(2)}).m_rawValue == 1);
    CHECK_THROWS_AS(TMath::Mean(std::span<const Fix64>{}), std::invalid_argument);
    CHECK(TMath::FloorInt(-0.5f) == -1);
    CHECK(TMath::CeilInt(1e20f) == INT32_MAX);
}

TEST_CASE("The distance to a segment is that to its nearest point") {
    const auto distance = [](int x, int y, int x1, int y1, int x2, int y2) {
        const Fix32 fixed =
            TMath::PointSegmentNearestDistance(Fix32(x), Fix32(y), Fix32(x1), Fix32(y1), Fix32(x2), Fix32(y2));
        const auto f = [](int value) { return static_cast<float>(value); };
        // Compares the fixed-point and float versions for exact equality, so the points must be
        // chosen to have distances that both represent exactly.
        CHECK(fixed.Float() == TMath::PointSegmentNearestDistance(f(x), f(y), f(x1), f(y1), f(x2), f(y2)));
        return fixed;
    };
    CHECK(distance(0, 1, -1, 0, 1, 0) == 1);
    // The nearest point is the end (1;0), not the foot of the perpendicular on the extended line.
    CHECK(distance(3, 0, -1, 0, 1, 0) == 2);
    // Here the segment is a single point, so its length must not be used as a divisor.
    CHECK(distance(3, 4, 0, 0, 0, 0) == 5);
}

TEST_CASE("The difference of two angles is the smaller one") {
    const auto difference = [](double a, double b) { return TMath::AngleDifference(Fix32(a), Fix32(b)); };
    // 0.1 - 6.2 is -6.1, and adding a full turn gives the shorter way, 0.183.
    CHECK(Near(difference(0.1, 6.2), 0.183));
    CHECK(Near(difference(6.2, 0.1), -0.183));
    CHECK(Near(difference(-2, 2), 2.283));
    CHECK(Near(difference(1, 2), -1));
    CHECK(difference(1, 1) == 0);
    // Both ways are equally long for half a turn; the positive one is expected.
    CHECK(TMath::AngleDifference(Fix32::Pi(), Fix32::Zero()) == Fix32::Pi());
}

TEST_CASE("Lists of different lengths can be added") {
    using Doubles = std::vector<double>;
    CHECK(AddValues(Doubles{1, 2}, Doubles{10, 20, 30}) == Doubles{11, 22, 30});
    CHECK(AddValues(Doubles{1, 2, 3}, Doubles{10}) == Doubles{11, 2, 3});
    using namespace DictionaryExtensions;
    // A missing key starts as an empty list. The steps give {5}, then {6, 2} by adding element by
    // element, then {6, 2, 7} by appending.
    std::map<std::string, Doubles> lists;
    Addition(lists, "oil", 5);
    Addition(lists, "oil", Doubles{1, 2});
    ConcatValues(lists, "oil", Doubles{7});
    CHECK(lists["oil"] == Doubles{6, 2, 7});
    std::map<std::string, double> numbers;
    Addition(numbers, "gas", 2);
    Addition(numbers, "gas", 3);
    CHECK(numbers["gas"] == 5);
}
