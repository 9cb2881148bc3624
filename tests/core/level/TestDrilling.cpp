/*
 * Checks the drilling of pipes: where a drill may start, what stops it, and what the player pays
 * or gets back. A pipe is paid for in full when it is bought, and ticks then move its drill
 * forward by ten units each under the usual rules. When a drill is stopped, the planned pipe is
 * destroyed, a shorter finished pipe takes the place of the drilled part, and the rest is
 * refunded. The tests therefore compare money, statistics and the number of live objects after a
 * fixed number of ticks.
 */
#include "tests/core/level/PipeField.hpp"

using namespace Gushmere;

namespace {
// Destroyed objects keep their place in the lists, so that indices stay valid. Count() includes
// them, and they have to be left out here.
int Live(const auto& objects) {
    int live = 0;
    for (const auto& object : objects) live += !object.Destroyed;
    return live;
}
}  // namespace

TEST_CASE("A pipe is drilled from a finished joint and can be extended at its end") {
    PipeField field;
    Rig& rig = field.Rig(0);
    Pipe& first = *field.Level->BuyPipe(rig.Elbow(), {0, 30});
    Pipe& second = *field.Level->BuyPipe(first.EndElbow(), {0, 50});
    field.Ticks(1);
    CHECK(first.ProgressStart.Float() == doctest::Approx(1 / 3.0).epsilon(0.001));
    // The second pipe starts at a joint that doesn't exist until the first pipe is done, so it has
    // to wait.
    CHECK(second.ProgressStart == 0);
    field.Ticks(3);
    CHECK(first.Done);
    field.Ticks(2);
    CHECK(second.Done);
    // The driller is found through the network: the rig at the top also serves the joint at the
    // end of the second pipe.
    CHECK(second.EndElbow().Driller() == &rig);
    CHECK(field.Data.DepthReached >= Fix32(50));
}

TEST_CASE("A buyer's joint can drill when the network has reached it") {
    PipeField field;
    Elbow& buyers = field.Elbow(100, 20);
    buyers.CompanyIndex = 0;
    Elbow& joint = field.Elbow(100, 60);
    // The target is the position of the buyer's joint, so the pipe connects to that joint. It
    // needs four ticks for its 40 units, and the other pipe can start only after that.
    Pipe& reaching = *field.Level->BuyPipe(joint, {100, 20});
    Pipe& leaving = *field.Level->BuyPipe(buyers, {140, 20});
    field.Ticks(1);
    CHECK(leaving.ProgressStart == 0);
    field.Ticks(9);
    CHECK(reaching.Done);
    CHECK(leaving.Done);
}

TEST_CASE("If a pipe to a buyer hits rock, its planned rest is removed and only the drilled part is paid") {
    for (const bool fromBuyer : {false, true}) {
        PipeField field;
        Elbow& buyers = field.Elbow(0, 20);
        buyers.CompanyIndex = 0;
        Elbow& joint = field.Elbow(0, 120);
        field.Rock(-20, 45, 30, 70);
        const int before = field.Money();
        // The pipe is bought once from each side. The direction must make no difference to what is
        // left or to the price.
        REQUIRE(field.Level->BuyPipe(fromBuyer ? buyers : joint, fromBuyer ? joint.Position : buyers.Position));
        field.Ticks(20);
        CHECK(Live(field.Data.Pipes) == 1);
        // Three joints remain: the two placed above and the one that closes the drilled part.
        CHECK(Live(field.Data.Elbows) == 3);
        const Pipe& left = field.Data.Pipes[field.Data.Pipes.Count() - 1];
        CHECK(left.Done);
        // A joint costs 10 and a unit of pipe costs 2. The pipe that replaced the original is the
        // last in the list.
        CHECK(field.Money() == before - 10 - Fix32::RoundToInt(left.Length * 2));
    }
}

TEST_CASE("What stops a drill, and the results") {
    struct Case {
        std::string Name;
        // The lambdas below capture nothing, so they convert to plain function pointers. Each one
        // buries a single obstacle in the way of the drill.
        void (*Bury)(PipeField&);
        bool Drill = false;
        bool Stops = true;
    };
    const Case cases[] = {
        {"rock", [](PipeField& f) { f.Rock(-30, 45, 20, 70); }},
        {"rock before a better drill", [](PipeField& f) { f.Rock(-30, 45, 20, 70); }, true, false},
        {"hard rock", [](PipeField& f) { f.Rock(-30, 45, 20, 70, true); }, true},
        {"lava", [](PipeField& f) { f.Lava(-30, 45, 20, 70); }, true},
        {"a diamond",
         [](PipeField& f) {
             f.Data.Diamonds.Add().Position = {0, 50};
         },
         true},
        {"an artefact",
         [](PipeField& f) {
             f.Data.Artifacts.Add().Position = {0, 50};
         }},
        {"a gem",
         [](PipeField& f) {
             f.Data.DeepModeGems.Add().Position = {0, 50};
         }},
        {"rock inside a well",
         [](PipeField& f) {
             // The well reaches from 30 to 90 and so encloses the rock from 45 to 70, which then
             // doesn't stop the drill.
             f.Well(0, 60, 30, {});
             f.Rock(-30, 45, 20, 70);
         },
         false, false},
    };
    for (const Case& c : cases) {
        CAPTURE(c.Name);
        LevelConfig rules = PipeField::Rules();
        // With a radius of 6, an object at depth 50 begins at 44. The drill thus stops in the same
        // step as at the rock, which begins at 45, and one expected length fits all cases.
        rules.DiamondRadius = rules.ArtifactRadius = rules.GemRadius = Fix32(6);
        PipeField field(rules);
        c.Bury(field);
        Rig& rig = field.Rig(0);
        rig.Elbow().HasDrill = c.Drill;
        Pipe& pipe = *field.Level->BuyPipe(rig.Elbow(), {0, 100});
        // Ten ticks are enough for 100 units if nothing is in the way.
        field.Ticks(12);
        CHECK(pipe.Destroyed == c.Stops);
        if (!c.Stops) {
            CHECK(pipe.Done);
            continue;
        }
        // Forty units of the pipe are finished. The price of the rest was refunded, including the joint at its end.
        REQUIRE(Live(field.Data.Pipes) == 1);
        const Pipe& part = field.Data.Pipes[1];
        CHECK(part.Done);
        CHECK(part.Length.Float() == doctest::Approx(40).epsilon(0.001));
        CHECK(Live(field.Data.Elbows) == 2);
        // Forty units at 2 each and one joint at 10 remain paid.
        CHECK(field.Money() == 10000 - 80 - 10);
        CHECK(Fix64::RoundToInt(field.Level->Stats->SpentOnPipe[0]) == 90);
        // The rig still lists the destroyed pipe 0 next to its replacement, pipe 1.
        CHECK(rig.connectedPipes == std::vector<int>{0, 1});
    }
}

TEST_CASE("An immediately stopped pipe is refunded completely, with everything that depends on it") {
    PipeField field;
    // The rock begins at depth 3, within the first step of ten units, so no part is long enough to
    // keep.
    field.Rock(-30, 3, 20, 70);
    Elbow& top = field.Rig(0).Elbow();
    Pipe& pipe = *field.Level->BuyPipe(top, {0, 100});
    Elbow& planned = pipe.EndElbow();
    // This pipe and the closed joint depend on a joint that will never be built. Their prices have
    // to be returned too, or the money wouldn't get back to 10000.
    REQUIRE(field.Level->BuyPipe(planned, {50, 100}));
    REQUIRE(field.Level->ToggleElbow(planned));
    field.Ticks(1);
    CHECK(Live(field.Data.Pipes) == 0);
    CHECK(Live(field.Data.Elbows) == 1);
    CHECK(field.Money() == 10000);
    CHECK(field.Level->Stats->SpentOnPipe[0] == 0);
    CHECK(field.Level->Stats->SpentOnElbowClose == 0);
}

TEST_CASE("Two pipes that meet between finished joints keep their parts") {
    PipeField field;
    Elbow& left = field.Elbow(0, 50);
    Elbow& right = field.Elbow(100, 50);
    // Drilling from the left stops at 40, in front of the rock. The part at the right is then
    // drilled from the other joint, from 100 to 60, which also gives 40 units.
    field.Rock(45, 20, 60, 90);
    Pipe& pipe = *field.Level->BuyPipe(left, {100, 50});
    field.Ticks(5);
    CHECK(pipe.Destroyed);
    REQUIRE(field.Data.Pipes.Count() >= 3);
    CHECK(&field.Data.Pipes[1].StartElbow() == &left);
    CHECK(field.Data.Pipes[1].Done);
    CHECK(&field.Data.Pipes[2].EndElbow() == &right);
    field.Ticks(20);
    CHECK(right.ConnectedPipes.back()->Length.Float() == doctest::Approx(40).epsilon(0.03));
}

TEST_CASE("Rock is slow and expensive, and drilling stops without money") {
    LevelConfig rules = PipeField::Rules();
    rules.RockDrillingCost = Fix32(4);
    rules.RockDrillingSpeedMultiplier = Fix32::Half();
    PipeField field(rules);
    field.Rock(-60, 5, 30, 95);
    Rig& rig = field.Rig(0);
    rig.Elbow().HasDrill = true;
    Pipe& pipe = *field.Level->BuyPipe(rig.Elbow(), {0, 90});
    // Set after the purchase, so that only the cost of drilling is deducted from it. At 4 per
    // unit, the first step of ten units costs 40, and the second, at half speed, costs 5 * 4 = 20.
    field.Data.Money = Fix64(100);
    field.Ticks(1);
    CHECK(field.Money() == 60);  // drilling ten units through earth costs 40
    field.Ticks(1);
    CHECK(field.Money() == 40);  // the price of five units in rock was deducted
    CHECK(pipe.ProgressStart.Float() == doctest::Approx(15 / 90.0).epsilon(0.001));
    int hits = 0;
    const auto subscription = pipe.CantAffordDrillRock.Subscribe([&](Level&, const auto&) { ++hits; });
    // The next step would cost 20. The drill gives up instead of going into debt, and the refund
    // for the undrilled rest raises the money above 19.
    field.Data.Money = Fix64(19);
    field.Ticks(1);
    CHECK(hits == 1);
    CHECK(pipe.Destroyed);
    CHECK(field.Data.Money > 19);
}

TEST_CASE("Water accelerates a drill unless the first joint is closed") {
    LevelConfig rules = PipeField::Rules();
    rules.DrillWaterConsumption = Fix32(1);
    rules.DrillWaterSpeedMultiplier = Fix32(2);
    rules.DrillWaterCostMultiplier = Fix32::Half();
    for (const bool closed : {false, true}) {
        PipeField field(rules);
        Elbow& start = field.Elbow(0, 50);
        start.Supply.Water = Fix64(30);
        start.Closed = closed;
        Pipe& pipe = *field.Level->BuyPipe(start, {80, 50});
        const int money = field.Money();
        field.Ticks(1);
        CHECK(pipe.ConsumingWater == !closed);
        // Water doubles the step from 10 to 20 units, and 20 / 80 = 0.25. At one unit of water per
        // unit of pipe, 30 - 20 = 10 remain.
        CHECK(pipe.ProgressStart.Float() == doctest::Approx(closed ? 0.125 : 0.25));
        CHECK(start.Supply.Water == (closed ? 30 : 10));
        // The pipe was paid at 2 per unit, so half of the price of 20 units is returned: 20 * 2 *
        // 0.5 = 20.
        CHECK(field.Money() == money + (closed ? 0 : 20));
    }
}

TEST_CASE("Savings from water are recorded, and aren't counted twice for a stopped pipe") {
    LevelConfig rules = PipeField::Rules();
    rules.DrillWaterConsumption = Fix32(1);
    rules.DrillWaterSpeedMultiplier = Fix32(2);
    rules.DrillWaterCostMultiplier = Fix32::Half();
    for (const int rockAt : {300, 12, 55}) {  // the rock is out of reach, too near for a joint, or halfway
        CAPTURE(rockAt);
        PipeField field(rules);
        Elbow& start = field.Elbow(0, 50);
        field.Rock(rockAt, 20, rockAt + 40, 90);
        for (int again = 0; again < 3; ++again) {
            start.Supply.Water = Fix64(30);
            // The target moves a little each time, so that another pipe leaves the same joint
            // while the earlier results stay in place.
            field.Level->BuyPipe(start, {200 - 20 * again, 50 + again});
            field.Ticks(30);
            CHECK(field.Money() <= 10000);
            // What the statistics call spent has to equal the money that is missing, whatever was
            // saved or refunded. If a saving were also part of the refund, the two would drift
            // apart.
            CHECK((field.Level->Stats->SpentOnPipe[0] - (Fix64(10000) - field.Data.Money)).Double() ==
                  doctest::Approx(0).epsilon(0.01));
        }
    }
}

TEST_CASE("A small debt after stopping a pipe doesn't stop the other drills") {
    PipeField field;
    Pipe& other = *field.Level->BuyPipe(field.Elbow(0, 150), {100, 150});
    Pipe& stopped = *field.Level->BuyPipe(field.Elbow(0, 50), {100, 50});
    field.Elbow(100, 50);
    field.Rock(45, 20, 52, 90);
    // Drilling through earth was paid with the purchase, so a debt must not prevent the other pipe
    // from finishing its 100 units in ten ticks.
    field.Data.Money = Fix64(-5);
    field.Ticks(12);
    CHECK(stopped.Destroyed);
    CHECK(other.Done);
}
