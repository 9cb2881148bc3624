/*
 * Checks what wagons carry, whom they work for and which of them is chosen when duties change. Two
 * cases let a level run and compare the stores or the recorded commands afterwards, while others
 * call a single transfer or selection directly and need no ticks. The button case also shows how
 * clicks between two ticks are gathered into batches for the recording.
 */
#include "tests/Test.hpp"
#include "tests/core/level/SmallLevel.hpp"

using namespace Gushmere;
using Action = Level::WagonCompanyAction;

TEST_CASE("Wagons carry oil from the rig to the silo, and from there to the paying buyer") {
    SmallLevel level;
    Company& left = level.AddBuyer(-370);
    level.AddBuyer(370);
    Rig& rig = *level.Field.BuyRig(Fix32(0));
    Silo& silo = *level.Field.BuySilo(Fix32(100));
    // A wagon holds 40 units, so emptying the rig takes three trips with 40, 40 and 10 units.
    rig.Supply.Oil = Fix64(90);
    REQUIRE(level.Field.BuyWagon(Fix32(50)));
    level.Ticks(16 * 60);
    CHECK(rig.Supply.Oil == 0);
    CHECK(silo.Supply.Oil == 90);

    const int before = level.Money();
    level.Field.SetWagonCompanyTask(left, Action::More);
    level.Ticks(16 * 120);
    CHECK(silo.Supply.Oil == 0);
    // The 90 units are sold at a price of 1 each.
    CHECK(level.Money() == before + 90);
}

TEST_CASE("A wagon moves what is available, fits, and is allowed, and takes nothing from an overfull store") {
    struct Case {
        int Wagon, Silo, SiloAfter;
    };
    // A wagon can transfer 1 unit per tick.
    for (const auto& [wagonOil, siloOil, after] :
         {Case{40, 0, 1}, Case{0, 10, 10}, Case{40, 200, 200}, Case{40, 250, 250}}) {
        SmallLevel level;
        Wagon& wagon = *level.Field.BuyWagon(Fix32(0));
        Silo& silo = *level.Field.BuySilo(Fix32(0));
        wagon.Supply.Oil = Fix64(wagonOil);
        silo.Supply.Oil = Fix64(siloOil);
        level.Field.EmptyWagonIntoSilo(wagon, silo);
        CHECK(silo.Supply.Oil == after);
        // Nothing may be lost: what the silo didn't take stays in the wagon, for example 40 + 0 -
        // 1 = 39.
        CHECK(wagon.Supply.Oil == wagonOil + siloOil - after);
    }
}

TEST_CASE("Two different wagon buttons can be clicked any number of times between two ticks") {
    SmallLevel level(SmallLevel::Rules(), true);
    Company& left = level.AddBuyer(-370);
    Company& right = level.AddBuyer(370);
    for (int i = 0; i < 5; ++i) REQUIRE(level.Field.BuyWagon(Fix32(i)));
    CHECK_FALSE(level.Field.BuyWagon(Fix32(0)));  // refused, because the maximum number of wagons is reached
    level.Field.SetWagonCompanyTask(left, Action::More);
    level.Field.SetWagonCompanyTask(left, Action::More);
    level.Field.SetWagonCompanyTask(right, Action::More);
    // Two wagons are still free at this point. The click is refused because the left button was
    // followed by the right one, and returning to it before the next tick would need a third
    // batch.
    CHECK_FALSE(level.Field.CanAssignWagon(left, Action::More));
    CHECK_THROWS(level.Field.SetWagonCompanyTask(left, Action::More));
    level.Field.SetWagonCompanyTask(right, Action::More);
    CHECK(WagonsOperating(level.Field.Data(), left) == 2);
    CHECK(WagonsOperating(level.Field.Data(), right) == 2);
    level.Ticks(1);
    const auto& commands = level.Field.Replay->Commands;
    // Five purchases and two batches make seven commands: the two clicks on each button are
    // combined into one command with a count of 2.
    REQUIRE(commands.size() == 7);
    CHECK(commands[5].Arguments == std::vector{Fix32(151), Fix32(2)});
    CHECK(commands[6].Arguments == std::vector{Fix32(153), Fix32(2)});

    level.Field.SetWagonCompanyTask(right, Action::More);  // moves the last wagon from the rigs to this buyer
    level.Field.SetWagonCompanyTask(right, Action::More);  // takes a wagon from the other buyer
    CHECK(WagonsOperating(level.Field.Data(), left) == 1);
    left.DealTaken = true;  // wagons of a buyer with a contract can't be moved
    level.Field.SetWagonCompanyTask_(right, Action::Less, false);
    CHECK(WagonsOperating(level.Field.Data(), right) == 4);
}

TEST_CASE("Wagons whose load the buyer doesn't accept leave first") {
    SmallLevel level;
    // The loads are pairs of oil and petrol: wagon 0 has a little oil, wagon 1 has petrol, and
    // wagon 2 has much oil.
    const Fix64 loads[][2] = {{Fix64(5), Fix64(0)}, {Fix64(0), Fix64(9)}, {Fix64(20), Fix64(0)}};
    for (const auto& [oil, petrol] : loads) {
        Wagon& wagon = *level.Field.BuyWagon(Fix32(0));
        wagon.Supply.Oil = oil;
        wagon.Supply.Petrol = petrol;
        wagon.SetOperation(WagonOperation::Left);
    }
    ObjectList<Wagon>& wagons = level.Data.Wagons;
    // The last two arguments tell whether oil and petrol are accepted. If it's oil, wagon 1 leaves
    // first, although wagon 0 carries less. If it's petrol, both oil wagons have a useless load,
    // and the larger one in wagon 2 leaves first.
    CHECK(EmptiestWagonOperating(level.Field.Data(), WagonOperation::Left, true, false) == &wagons[1]);
    CHECK(EmptiestWagonOperating(level.Field.Data(), WagonOperation::Left, false, true) == &wagons[2]);
    CHECK(FullestWagonOperating(level.Field.Data(), WagonOperation::Left, true, false) == &wagons[2]);
    CHECK(FullestWagonOperating(level.Field.Data(), WagonOperation::Left, false, true) == &wagons[1]);
    // No wagon has this duty, so the result is null.
    CHECK_FALSE(FullestWagonOperating(level.Field.Data(), WagonOperation::Rig, true, false));
}

TEST_CASE("Wagon upgrades change all wagons, up to the last tier") {
    SmallLevel level;
    Wagon& wagon = *level.Field.BuyWagon(Fix32(0));
    CHECK(WagonOilFreeSpace(level.Field.Data(), level.Field.Config(), wagon) == 40);
    CHECK(level.Field.BuyWagonUpgrade());
    // The wagon was bought before the upgrade and gains space too, so its capacity follows the
    // level's current tier.
    CHECK(WagonOilFreeSpace(level.Field.Data(), level.Field.Config(), wagon) == 60);
    CHECK_FALSE(level.Field.BuyWagonUpgrade());
}
