/*
 * Checks the lookups and searches that connect joints, pipes, wells and rigs, and the actions that
 * depend on them: buying pipes, closing joints, upgrading rigs and sharing water among drills. The
 * tests build small networks by hand, change one joint or pipe and compare the result with the
 * expected objects. Order matters in many of them, because several lookups return the first match
 * and network searches list joints in the order in which they reach them.
 */
#include "core/maths/TMath.hpp"
#include "tests/core/level/PipeField.hpp"

using namespace Gushmere;

TEST_CASE("Joints keep a minimum distance") {
    PipeField field;
    Elbow& first = field.Elbow(0, 100);
    Elbow& second = field.Elbow(8, 100);
    Level& level = *field.Level;
    CHECK(ElbowAt(level.Data(), level.Config(), {5, 100}) ==
          &first);  // returns the first joint in range, although the second one is nearer
    CHECK(ElbowNearest(level.Data(), {5, 100}, Fix32(50)) == &second);
    // Both joints are equally near, so the older one is returned.
    CHECK(ElbowNearest(level.Data(), {4, 100}, Fix32(50)) == &first);
    // The first joint is found at a distance of 5 but not at 6. Building is allowed exactly where
    // the lookup finds nothing, so both must use the same minimum distance.
    CHECK(ElbowAt(level.Data(), level.Config(), {-5, 100}) == &first);
    CHECK(ElbowAt(level.Data(), level.Config(), {-6, 100}) == nullptr);
    CHECK_FALSE(ElbowAllowedAt(level.Data(), level.Config(), {-5, 100}));
    CHECK(ElbowAllowedAt(level.Data(), level.Config(), {-6, 100}));
    // A destroyed joint no longer counts, even at its own position.
    first.Destroy();
    CHECK(ElbowAt(level.Data(), level.Config(), {0, 100}) == nullptr);
}

TEST_CASE("Finding the object at a position") {
    PipeField field;
    Level& level = *field.Level;
    Well& small = field.Well(0, 100, 20, Container::OilSupply(Fix64(5)));
    field.Well(15, 115, 20, Container::GasSupply(Fix64(5)));
    field.Rock(90, 90, 130, 130);
    field.Rock(100, 100, 120, 120, true);
    field.Rock(95, 95, 125, 125);
    field.Lava(-130, 90, -90, 130);
    CHECK(WellAt(level.Data(), {0, 110}) == &small);
    CHECK(WellAt(level.Data(), {0, 120}) == &small);    // a corner of the well's outline belongs to the well
    // The point is also well inside the second well, only about 4 from its middle. The search
    // stops at the first circle that contains the point and doesn't try the next well.
    CHECK(WellAt(level.Data(), {12, 112}) == nullptr);  // null: inside the first well's circle, but outside its outline
    CHECK(RockAt(level.Data(), {110, 105})->IsHardRock);  // hard rock has priority over other rock
    CHECK_FALSE(RockAt(level.Data(), {94, 92})->IsHardRock);
    // Points on the edge of a rock don't belong to it, and the same is true of lava below. A
    // well's corner, by contrast, does count.
    CHECK(RockAt(level.Data(), {90, 100}) == nullptr);
    // A rock consists of two triangles here. Once both are marked as destroyed, the lookup ignores
    // it, although it stays in the list.
    field.Data.RockWells[0]->IsRockDestroyed = {true, true};
    CHECK(RockAt(level.Data(), {94, 92}) == nullptr);
    CHECK(LavaAt(level.Data(), {-110, 100}));
    CHECK_FALSE(LavaAt(level.Data(), {-90, 100}));
    // A new joint notes at its creation which well or lava it lies in, and uses the same outlines
    // as the lookups.
    CHECK(level.CreateElbow({0, 105}).Well() == &small);
    CHECK(level.CreateElbow({-110, 100}).OnLava);
}

TEST_CASE("A rig's joint has one branch less") {
    PipeField field;
    Rig& rig = field.Rig(0);
    Elbow& top = rig.Elbow();
    // Three pipes go down to the left, the middle and the right. The check before each purchase
    // shows that the joint still has room; after the third it is full, and a fourth purchase
    // returns null.
    for (int i = -1; i <= 1; ++i) {
        CHECK(CanBranchElbow(field.Level->Config(), top));
        REQUIRE(field.Level->BuyPipe(top, {i * 50, 50}));
    }
    CHECK(GetElbowValency(top) == 3);
    CHECK_FALSE(CanBranchElbow(field.Level->Config(), top));
    CHECK(field.Level->BuyPipe(top, {100, 50}) == nullptr);
    CHECK(rig.connectedPipes == std::vector<int>{0, 1, 2});
}

TEST_CASE("The open network ends at closed joints and unfinished pipes") {
    PipeField field;
    Elbow& a = field.Elbow(0, 50);
    Elbow& b = field.Elbow(20, 50);
    Elbow& c = field.Elbow(40, 50);
    Elbow& d = field.Elbow(60, 50);
    field.Pipe(a, b);
    Pipe& middle = field.Pipe(b, c);
    field.Pipe(c, d);
    Level& level = *field.Level;
    CHECK(GetOpenNetwork(level.Data(), a) == std::vector{&a, &b, &c, &d});
    middle.Upgrading = true;
    // A pipe that is being upgraded blocks the search just like a closed joint: both cut the chain
    // after `b`.
    CHECK(GetOpenNetwork(level.Data(), a) == std::vector{&a, &b});
    middle.Upgrading = false;
    c.Closed = true;
    CHECK(GetOpenNetwork(level.Data(), a) == std::vector{&a, &b});
    // A closed joint has no open network, not even one that contains only itself.
    CHECK(GetOpenNetwork(level.Data(), c).empty());

    Well& behind = field.Well(60, 50, 10, Container::WaterSupply(Fix64(9)));
    // The well was added after the joint, so the test links the two itself.
    d.WellIndex = 0;
    std::vector<Elbow*> reached;
    CHECK(level.GetConnectedWaterWells(a, false, reached).empty());
    CHECK(reached == std::vector{&a, &b, &c});  // a closed joint is included, but the search doesn't continue behind it
    // With `true`, the search continues through closed joints and finds the well behind `c`.
    CHECK(level.GetConnectedWaterWells(a, true, reached) == std::vector{&behind});
}

TEST_CASE("Closing a joint") {
    PipeField field;
    Rig& rig = field.Rig(0);
    Pipe& pipe = *field.Level->BuyPipe(rig.Elbow(), {0, 50});
    Elbow& planned = pipe.EndElbow();
    const int money = field.Money();

    // Closing costs 7. The refund is the same 7, so a balance of 1 becomes 8, and the statistics
    // no longer contain the expense.
    SUBCASE("reopening a joint refunds the price until the drill arrives") {
        CHECK(field.Level->ToggleElbow(planned));
        CHECK(field.Money() == money - 7);
        field.Data.Money = Fix64(1);  // less than a joint costs, which mustn't affect the refund
        CHECK(field.Level->ToggleElbow(planned));
        CHECK(field.Money() == 8);
        CHECK_FALSE(planned.Closed);
        CHECK(field.Level->Stats->SpentOnElbowClose == 0);
    }
    SUBCASE("afterwards, both closing and reopening cost money") {
        // Six ticks are enough for the drill to reach the joint. From then on, both directions
        // cost 7, so two toggles take 14.
        field.Ticks(6);
        REQUIRE(planned.Done);
        CHECK(field.Level->ToggleElbow(planned));
        CHECK(field.Level->ToggleElbow(planned));
        CHECK(field.Money() == money - 14);
        // One less than the price. Normal play just refuses, but a replay throws, because a
        // recorded action that can't be paid for means that the replay has diverged from its
        // recording.
        field.Data.Money = Fix64(6);
        CHECK_FALSE(field.Level->ToggleElbow(planned));
        field.Level->IsReplay = true;
        CHECK_THROWS_AS(field.Level->ToggleElbow(planned), CouldNotAffordException);
    }
    SUBCASE("closing a destroyed joint does nothing") {
        planned.Destroy();
        CHECK_FALSE(field.Level->ToggleElbow(planned));
        CHECK(field.Money() == money);
    }
}

TEST_CASE("A rig's upgrades apply to all finished joints, also beyond a ring") {
    PipeField field;
    Rig& rig = field.Rig(0);
    Elbow& a = field.Elbow(-20, 50);
    Elbow& b = field.Elbow(20, 50);
    Elbow& c = field.Elbow(0, 90);
    Elbow& apart = field.Elbow(100, 90);
    // Together these pipes form the ring rig, a, c, b, and one of them runs towards the rig. The
    // search must follow pipes in both directions and stop at joints it has already visited, or it
    // would go round forever.
    field.Pipe(rig.Elbow(), a);
    field.Pipe(b, rig.Elbow());
    field.Pipe(a, c);
    field.Pipe(c, b);
    REQUIRE(field.Level->UpgradeRigSpeed(rig));
    REQUIRE(field.Level->UpgradeRigDrill(rig));
    for (const Elbow* elbow : {&a, &b, &c}) {
        CHECK(elbow->SpeedTier == 1);
        CHECK(elbow->HasDrill);
    }
    CHECK(apart.SpeedTier == 0);
    CHECK_FALSE(apart.HasDrill);
}

TEST_CASE("Deep drills share the water of all wells") {
    LevelConfig rules = PipeField::Rules();
    rules.IsDeepMode = true;
    rules.DeepModeCheckpointDist = Fix32(100);
    rules.DrillWaterConsumption = Fix32::Half();
    rules.DrillWaterSpeedMultiplier = Fix32(2);
    PipeField field(rules);
    // In deep mode the field already has a rig, so none is added here.
    Elbow& top = field.Data.Rigs[0].Elbow();
    Elbow& left = field.Elbow(-30, 50);
    Elbow& well1 = field.Elbow(-30, 90);
    Elbow& well2 = field.Elbow(-22, 90);
    Well& well = field.Well(-30, 90, 20, Container::WaterSupply(Fix64(12)));
    // Both joints lie in the same well but were created before it, so the test sets their index
    // itself.
    well1.WellIndex = well2.WellIndex = 0;
    field.Pipe(left, top);
    Pipe& lower = field.Pipe(left, well1);
    CHECK(field.Level->GetTotalWaterInNetwork() == 12);  // the well counts only once, although two joints are in it

    // The drill needs 10 units of water per tick. There are only 2 left for the second tick, and none for the third.
    top.Closed = false;
    Pipe* drilled = field.Level->BuyPipe(top, {90, 0});
    REQUIRE(drilled);
    field.Ticks(1);
    CHECK(well.Supply.Water == 2);
    CHECK(well1.LastWellTransfer.Water == 10);
    CHECK(drilled->Flow.Water == 10);
    CHECK(lower.Flow.Water == -100);  // water flows from the pipe's end to its start, towards the drill
    field.Ticks(1);
    CHECK(well.Supply.Water == 0);
    // Without water the drill stops consuming and the pipes' flow returns to zero, instead of
    // keeping the values of the previous tick.
    field.Ticks(1);
    CHECK_FALSE(drilled->ConsumingWater);
    CHECK(lower.Flow.Water == 0);
}
