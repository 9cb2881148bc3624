/*
 * Tries out the tools for exploring the ground: dowsers, scanners, moles and dynamite. Each case
 * builds a small level, places wells, diamonds or rock by hand, buys a tool and then ticks the
 * level until the tool has done its work. The checks look at the tool itself and at what it left
 * behind in the ground, the stock or the player's money.
 */
#include "tests/Test.hpp"
#include "tests/core/level/SmallLevel.hpp"

using namespace Gushmere;

namespace {
// Wells are numbered in the order in which they are added, and the tests use these numbers as
// expected targets.
Well& AddWell(SmallLevel& level, int i, int j) {
    return level.Field.CreateOilWellWithCorners({i, j}, Fix32(20), Fix32(3));
}
}  // namespace

TEST_CASE("The first dowser prefers wells in visible ground, and each one has a different target") {
    SmallLevel level;
    AddWell(level, 10, 250);  // a well that is near, but too deep to be visible yet
    AddWell(level, 300, 100);
    AddWell(level, 200, 280).Supply.Oil = Fix64(5);  // this well was already partly emptied
    Dowser* first = level.Field.BuyDowser(Fix32(0));
    Dowser* second = level.Field.BuyDowser(Fix32(0));
    Dowser* third = level.Field.BuyDowser(Fix32(0));
    // Well 1 is further away than well 0, but at a depth of 100 it lies in visible ground. The
    // second dowser has to take the deeper well 0, and the third finds no target, because the
    // partly emptied well isn't considered.
    CHECK(first->TargetWellIndex == 1);
    CHECK(second->TargetWellIndex == 0);
    CHECK(third->TargetWellIndex == -1);
    CHECK(Fix32::Abs(third->Waypoints.back()) == 500);  // the last point of the dowser's path is outside the level
    // The number of ticks is limited, so that a dowser that never arrives fails the test instead
    // of blocking it.
    for (int i = 0; i < 16 * 200 && !first->Done; ++i) level.Ticks(1);
    CHECK(first->Done);
    CHECK(first->Position == first->Waypoints.back());
}

TEST_CASE("A dowser stops above the oil, whatever was built there") {
    LevelConfig rules = SmallLevel::Rules();
    // With a factor of 1/10, a well at a depth of 100 allows an offset of up to 10, which is the
    // tolerance checked at the end.
    rules.DowserDepthOffsetFactor = Fix32::One() / 10;
    SmallLevel level(rules);
    level.AddBuyer(250);
    // One well lies directly under the buyer, and the others are within 10 units of a silo, so a
    // dowser that avoided buildings would stop too far away.
    for (const int i : {250, 10, 5, -60}) AddWell(level, i, 100);
    level.Data.Money = Fix64(10000);
    for (const int i : {0, 60, -70}) level.Field.BuySilo(Fix32(i));
    std::vector<Dowser*> dowsers;
    for (int i = 0; i < 4; ++i) dowsers.push_back(level.Field.BuyDowser(Fix32(0)));
    level.Ticks(16 * 200);
    for (const Dowser* dowser : dowsers) {
        CHECK(dowser->Done);
        CHECK(Fix32::Abs(dowser->Position - dowser->TargetWell()->Position.I) <= 10);
    }
}

TEST_CASE("A dowser costs nothing if there is no room for one") {
    SmallLevel level;
    level.AddBuyer(0);
    CHECK_FALSE(level.Field.BuyDowser(Fix32(10)));
    CHECK(level.Money() == 5000);
}

TEST_CASE("Holding a scanner longer increases its range and price, and it disappears later") {
    SmallLevel level;
    CHECK(ScannerTimeRadius(level.Field.Config(), Fix32(20)) == 50);
    // The radius stops growing at 90, however long the scanner is held.
    CHECK(ScannerTimeRadius(level.Field.Config(), Fix32(500)) == 90);
    CHECK(ScannerTimeCost(level.Field.Config(), Fix32(0)) == 50);
    // The price is compared approximately, because fixed-point arithmetic rounds.
    CHECK(ScannerTimeCost(level.Field.Config(), Fix32(20)).Double() == doctest::Approx(100).epsilon(0.001));

    const GamePosition place(0, 100);
    REQUIRE(level.Field.BuyScanner(place, Fix32(20)));
    CHECK(level.Data.Ground.FogAt(place));
    // Buying a scanner doesn't clear the fog yet; its first tick does. It lives for 16 ticks in
    // all, and the 17th removes it.
    level.Ticks(1);
    CHECK_FALSE(level.Data.Ground.FogAt(place));
    level.Ticks(15);
    CHECK(level.Data.Scanners.size() == 1);  // the scanner still exists in its last tick
    level.Ticks(1);
    CHECK(level.Data.Scanners.empty());
}

TEST_CASE("A scanner's preview only grows while it is held still") {
    LevelConfig rules = SmallLevel::Rules();
    rules.ScannerTimeGrowSpeed = rules.ScannerMotionFactor = Fix32(1);
    rules.ScannerMaxMotionIncrease = Fix32(5);
    // If a motion of 5 is halved in each tick, it takes seven ticks to fall below the threshold of
    // 0.05 (5 / 128 is about 0.04). Nothing has grown after two ticks, therefore, but well over 15
    // of the 32 ticks count as still.
    rules.ScannerMotionReductionFactor = Fix32(0.5);
    rules.ScannerGrowthMotionThreshold = Fix32(0.05);
    SmallLevel level(rules);
    ScannerGhost& ghost = *level.Field.CreateScannerGhost({0, 290});
    CHECK(ghost.Position.J == 150);  // the position is limited to the visible depth
    level.Ticks(2);
    CHECK(ghost.StillTime == 0);
    level.Ticks(30);
    const Fix32 still = ghost.StillTime;
    CHECK(still > 15);
    ghost.MoveTo({50, 100});
    level.Ticks(1);
    // Moving pauses the growth but doesn't reset the time gathered so far.
    CHECK(ghost.StillTime == still);
}

TEST_CASE("A mole digs to its goal and beyond, collects a diamond, and stops") {
    SmallLevel level;
    Diamond& diamond = level.Data.Diamonds.Add();
    // The diamond lies 5 units below the goal, so the mole has to reach past the goal to collect
    // it.
    diamond.Position = {30, 105};
    Mole& mole = *level.Field.BuyMole({30, 100});
    level.Ticks(16 * 3);
    CHECK(mole.Done);
    CHECK(diamond.PickedUp);
    CHECK(level.Data.OwnedDiamonds == 1);
    CHECK_FALSE(level.Data.Ground.FogAt({30, 100}));

    // This mole has no diamond near its goal, so it goes on until it has counted three goals.
    Mole& other = *level.Field.BuyMole({-100, 100});
    for (int i = 0; i < 16 * 60 && !other.Done; ++i) level.Ticks(1);
    CHECK(other.Done);
    CHECK(other.Goals == 3);
}

TEST_CASE("Dynamite always breaks nearby panels, and distant ones by chance, once") {
    SmallLevel level;
    // The pieces at 45 and 58 may or may not break, so their state isn't checked below.
    const auto rock = [](int i) { return Triangle{{i, 100}, {i + 2, 100}, {i, 102}}; };
    // Places pieces of rock at the explosive charge, between its inner and outer radius, and beyond both.
    level.Data.RockWells.push_back(
        std::make_shared<RockWell>(std::vector{rock(0), rock(45), rock(58), rock(200)}, false));
    level.Data.RemainingDynamite = 1;
    Dynamite* charge = level.Field.BuyDynamite({0, 100});
    REQUIRE(charge);
    // The only charge in stock has been used, so a second purchase fails.
    CHECK_FALSE(level.Field.BuyDynamite({0, 100}));
    int bangs = 0;
    const auto listening = charge->Exploded.Subscribe([&](Level&, const auto& e) {
        ++bangs;
        // All the pieces belong to one RockWell, which must be listed once even if several of them
        // break.
        CHECK(e.AffectedRockWellIndices == std::vector{0});
        CHECK_FALSE(e.HitHardRock);
    });
    level.Ticks(16 * 10);
    CHECK(bangs == 1);
    CHECK(charge->Done);
    CHECK(level.Data.RockWells[0]->IsRockDestroyed[0]);
    CHECK_FALSE(level.Data.RockWells[0]->IsRockDestroyed[3]);
    // Dynamite is taken from the stock and costs no money.
    CHECK(level.Money() == 5000);
}
