/*
 * Checks the fog over the ground, which is a grid of cells with four triangular panels, each with
 * its own thickness. Positions are mapped to panels, explosions and single digs reduce the
 * thickness, and a panel counts as open once its thickness is zero or less. Newly opened panels
 * are reported through TilesUncovered, and the tests compare these reports with the cells
 * themselves. Further cases cover copies, skipped fog, the search in a cone and grounds that are
 * too large.
 */
#include <stdexcept>

#include "core/level/EventArgs.hpp"
#include "core/level/Ground.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/maths/Collision.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;
using enum GroundPanelOrientation;

namespace {
// The sizes don't divide evenly: 200 / 16 = 12.5 gives 13 columns, and 150 / 16 = 9.375 gives 10
// rows. The grid is therefore 208 wide and begins at -104 instead of -100.
Ground MakeGround() {
    LevelConfig config;
    config.LevelHalfWidth = Fix32(100);
    config.LevelHeight = Fix32(150);
    config.GroundCellSize = Fix32(16);
    return Ground(config);
}
const Fix32 two = Fix32::Two();
}  // namespace

TEST_CASE("The ground is a grid of cells around the middle, each of four panels") {
    const Ground ground = MakeGround();
    CHECK(ground.USize == 13);
    CHECK(ground.VSize == 10);
    CHECK(ground.GetPanelTriangle({0, 0}, Up).P1 == GamePosition(-104, 0));
    // The position is the middle of the cell: -104 + 16 + 8 = -80 across and 16 + 8 = 24 down.
    CHECK(ground.UVToGamePosition(1, 1) == GamePosition(-80, 24));
    CHECK(ground.GroundU(Fix32(-80)) == 1);

    const GamePosition center = ground.UVToGamePosition(3, 4);
    // The larger offset from the middle decides the panel: (-2, -1) is Left, (2, 1) is Right. The
    // exact middle, where all four panels meet, belongs to Down.
    CHECK(ground.GetPanel(center) == GroundPanel{{3, 4}, Down});
    CHECK(ground.GetPanel(center - GamePosition(0, 1)) == GroundPanel{{3, 4}, Up});
    CHECK(ground.GetPanel(center - GamePosition(2, 1)) == GroundPanel{{3, 4}, Left});
    CHECK(ground.GetPanel(center + GamePosition(2, 1)) == GroundPanel{{3, 4}, Right});
    // Positions outside the grid are clamped to the nearest cell, here the last one.
    CHECK(ground.GetPanel({9999, 9999}).Position == GroundPosition{12, 9});
    for (const GroundPanelOrientation orientation : {Up, Down, Left, Right}) {
        const GroundPanel panel = {{5, 5}, orientation};
        const GamePosition middle = ground.GetPanelCenter(panel);
        CHECK(ground.GetPanel(middle) == panel);
        CHECK(Collision::PointInTriangle(middle, ground.GetPanelTriangle(panel.Position, orientation)));
    }
    // The enum's zero value isn't one of the four panels, so it must throw instead of yielding
    // some position.
    CHECK_THROWS_AS(ground.GetPanelCenter({{0, 0}, GroundPanelOrientation{}}), std::invalid_argument);
}

TEST_CASE("Explosions remove the fog, more quickly nearby, and each panel is reported once") {
    Ground ground = MakeGround();
    int told = 0;
    const auto subscription = ground.TilesUncovered.Subscribe(
        [&](Ground&, const EventArgs::GroundEventArgs& args) { told += static_cast<int>(args.GroundPanels.size()); });
    const GamePosition place = ground.GetPanelCenter({{6, 4}, Up});
    const GroundPanel threeQuarters = {{6, 5}, Up};  // at a distance of 16, which is three quarters of `range`
    const Fix32 range = Fix32(16) * 4 / 3;

    CHECK(ground.FogAt(place));
    // A strength of 2 at three quarters of the range removes 2 * (1 - 0.75) = 0.5 of the initial
    // thickness of 1. The second explosion, with 2.01, removes slightly more than the remaining
    // half, so rounding can't leave a thin rest.
    ground.UncoverRange(place, range, two);
    CHECK_FALSE(ground.FogAt(place));
    CHECK(ground.GetPanelThickness(threeQuarters).Double() == doctest::Approx(0.5).epsilon(0.001));
    CHECK(ground.GetPanelThickness({{6, 7}, Up}) == 1);
    const int first = told;
    CHECK(first > 0);
    ground.UncoverRange(place, range, Fix32(2.01));
    CHECK(ground.GetPanelThickness(threeQuarters) <= 0);
    CHECK(told > first);

    // Counts the open panels directly in the grid. The sum of all reports must equal this number,
    // so no panel was left out or reported twice, even though two explosions hit the same place.
    int open = 0;
    for (const auto& cell : ground.Cells()) {
        for (const Fix32 thickness : cell) open += thickness <= 0;
    }
    CHECK(told == open);
    // An open panel yields no result and no report; a covered one is returned and adds exactly one
    // report.
    CHECK_FALSE(ground.UncoverSingle(ground.GetPanel(place)));
    CHECK(ground.UncoverSingle(GamePosition(-100, 100)) == ground.GetPanel({-100, 100}));
    CHECK(told == open + 1);
}

TEST_CASE("Queued explosions uncover the same panels as immediate ones") {
    Ground told = MakeGround();
    Ground quiet = MakeGround();
    // The two grounds receive identical calls and differ only in this subscriber, so having a
    // listener must not change the fog.
    const auto listening = told.TilesUncovered.Subscribe([](Ground&, const auto&) {});
    for (Ground* ground : {&told, &quiet}) {
        // The steps start and end outside the grid, which also covers explosions across its sides.
        // The value 20 is reached exactly, after 20 steps of 7, so the square explosion happens
        // once in the middle of the sequence and its order relative to the others matters.
        for (int i = -120; i <= 120; i += 7) {
            ground->UncoverRange({i, 50 + i / 3}, Fix32(40), Fix32::Half());
            ground->DigOpen({i, 90});
            if (i == 20) ground->UncoverSquare({0, 72}, Fix32(50), Fix32(20), Fix32::Half());
        }
    }
    CHECK(told.Cells() == quiet.Cells());

    // IsClear checks the last cell first, so the test uncovers that cell.
    for (Ground* ground : {&told, &quiet}) {
        CHECK_FALSE(ground->IsClear(Fix32::Zero()));
        ground->UncoverRange({0, 80}, Fix32(2000), Fix32(100));
        // The last cell has its middle at (96, 152). The first point is offset by (7, 3) and lies
        // in its Right panel; the second, on the lower border, is offset by (7, 8) and belongs to
        // Down.
        for (const GamePosition last : {GamePosition(103, 155), {103, 160}}) ground->DigOpen(last);
    }
    CHECK(quiet.IsClear(Fix32::Zero()) == told.IsClear(Fix32::Zero()));
    CHECK(told.Cells() == quiet.Cells());
}

TEST_CASE("A square explosion reaches further if it is wider") {
    Ground ground = MakeGround();
    // The point 60 to the side opens, but the one 38 below stays covered, so the two sizes mustn't
    // be swapped.
    ground.UncoverSquare({0, 72}, Fix32(80), Fix32(20), Fix32(100));
    CHECK_FALSE(ground.FogAt({60, 72}));
    CHECK(ground.FogAt({0, 110}));
}

TEST_CASE("Skipping the fog changes nothing else; copies have their own fog") {
    Ground ground = MakeGround();
    // The copy is made before SkipFog is set, so it still reacts to explosions.
    Ground copy = ground;
    ground.SkipFog = true;
    ground.UncoverRange({0, 50}, Fix32(50), two);
    CHECK_FALSE(ground.UncoverSingle(GamePosition(0, 50)));
    CHECK(ground.FogAt({0, 50}));
    copy.UncoverRange({0, 50}, Fix32(50), two);
    CHECK_FALSE(copy.FogAt({0, 50}));
    CHECK(ground.FogAt({0, 50}));
}

TEST_CASE("Covered panels in a cone are sorted by distance") {
    Ground ground = MakeGround();
    const GamePosition origin = {0, 0};
    const Triangle cone = {origin, {-60, 140}, {60, 140}};
    const auto all = ground.FindInConeOrdered(cone, origin);
    // The loop and the access to the first two panels below would prove nothing, or fail, with a
    // nearly empty result.
    REQUIRE(all.size() > 20);
    for (size_t i = 1; i < all.size(); ++i) {
        // The origin is (0, 0), so a panel centre's squared length is its squared distance. Equal
        // distances are allowed.
        CHECK(ground.GetPanelCenter(all[i - 1]).LengthSquared() <= ground.GetPanelCenter(all[i]).LengthSquared());
    }
    ground.UncoverSingle(all[0]);
    CHECK(ground.FindInConeOrdered(cone, origin).front() == all[1]);
}

TEST_CASE("Rules with an impossibly large ground are refused") {
    LevelConfig config;
    // At a cell size of 1, these rules would need 32000 * 32000 cells, more than a billion, with
    // four panels each.
    config.LevelHalfWidth = Fix32(16000);
    config.LevelHeight = Fix32(32000);
    config.GroundCellSize = Fix32(1);
    CHECK_THROWS_AS(Ground{config}, std::invalid_argument);
}
