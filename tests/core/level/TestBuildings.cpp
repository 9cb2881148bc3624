/*
 * Checks the rules for placing, buying, upgrading, merging and converting buildings, and then how
 * a refinery runs and fails. Each case starts from a fresh SmallLevel, brings it into the wanted
 * state through purchases or direct changes of the data, and compares money, supplies, statistics
 * and events. Refused actions are checked as well as successful ones. The expected numbers follow
 * from SmallLevel::Rules(), except where a test changes a rule first.
 */
#include <functional>

#include "tests/Test.hpp"
#include "tests/core/level/SmallLevel.hpp"

using namespace Gushmere;

TEST_CASE("Buildings may touch but not overlap") {
    struct Case {
        const char* Neighbour;
        std::function<void(SmallLevel&)> Place;
        int Touching;  // the position at which a rig only just fits beside the building
    };
    // Each position is the rig's half width of 20 plus that of the neighbour at 0: 20 + 20 for a
    // rig or refinery, 20 + 15 for a silo and 20 + 30 for a buyer.
    const Case cases[] = {
        {"rig", [](SmallLevel& l) { l.Field.BuyRig(Fix32(0)); }, 40},
        {"silo", [](SmallLevel& l) { l.Field.BuySilo(Fix32(0)); }, 35},
        {"buyer", [](SmallLevel& l) { l.AddBuyer(0); }, 50},
        {"refinery", [](SmallLevel& l) { l.Field.ConvertSiloToRefinery(*l.Field.BuySilo(Fix32(0))); }, 40},
    };
    for (const Case& c : cases) {
        CAPTURE(c.Neighbour);
        SmallLevel level;
        c.Place(level);
        CHECK(RigFits(level.Field.Data(), level.Field.Config(), Fix32(c.Touching)));
        // The smallest step of the fixed-point type makes this check exact: at 40 the rig fits,
        // one raw unit less and it overlaps.
        CHECK_FALSE(RigFits(level.Field.Data(), level.Field.Config(), Fix32(c.Touching) - Fix32::FromRaw(1)));
    }
    SmallLevel level;
    // A building may extend beyond the level's edge, but its centre must be inside.
    CHECK(RigFits(level.Field.Data(), level.Field.Config(), Fix32(400)));
    CHECK_FALSE(RigFits(level.Field.Data(), level.Field.Config(), Fix32(401)));
}

TEST_CASE("An existing rig costs nothing to build, but is recorded with its price") {
    SmallLevel level;
    level.Data.Money = Fix64::Zero();
    // One rig is already owned and can be placed without money. Placing it uses it up, so the
    // second attempt is refused; at 100 there is room enough, and only the money is lacking.
    level.Data.OwnedRigs = 1;
    // Starts at an impossible amount, so an event that never arrives is not mistaken for a
    // reported price of zero.
    Fix64 told(-1);
    const auto listening =
        level.Field.PositionedObjectBought.Subscribe([&](Level&, const auto& e) { told = e.MoneySpent; });
    REQUIRE(level.Field.BuyRig(Fix32(0)));
    CHECK(level.Money() == 0);
    CHECK(told == 0);
    // The event reports what was really paid, whereas the statistics count the list price.
    CHECK(level.Field.Stats->SpentOnRig == 400);
    CHECK(level.Field.Stats->DaySpendings[0] == 400);
    CHECK_FALSE(level.Field.BuyRig(Fix32(100)));
}

TEST_CASE("A rig can be upgraded to its last tier, and only with available upgrades") {
    SmallLevel level;
    Rig& rig = *level.Field.BuyRig(Fix32(0));
    CHECK(level.Field.UpgradeRigSpeed(rig));
    CHECK(level.Field.UpgradeRigSpeed(rig));
    CHECK_FALSE(level.Field.UpgradeRigSpeed(rig));
    CHECK(level.Field.UpgradeRigDrill(rig));
    CHECK_FALSE(level.Field.UpgradeRigDrill(rig));
    // The refused upgrades must not cost anything, so only the five successful purchases are
    // subtracted, leaving 4050.
    CHECK(level.Money() == 5000 - 400 - 100 - 200 - 250);

    LevelConfig rules = SmallLevel::Rules();
    // A negative price means that the upgrade is not offered. The fraction matters: -0.8 cut to a
    // whole number would be 0 and no longer negative.
    for (const double notOffered : {-1.0, -0.8}) {
        rules.RigDrillPrice = Fix32(notOffered);
        SmallLevel plain(rules);
        CHECK_FALSE(plain.Field.UpgradeRigDrill(*plain.Field.BuyRig(Fix32(0))));
        CHECK(plain.Money() == 4600);
    }
}

TEST_CASE("An existing rig can be built in debt, also in a replay, but its drill isn't free") {
    LevelConfig rules = SmallLevel::Rules();
    rules.RigDrillPrice = Fix32::Zero();
    // Here the owned rig comes from the rules, not from a change of the data as in the earlier
    // test.
    rules.StartingRigCount = 1;
    for (const bool replay : {false, true}) {
        SmallLevel level(rules);
        level.Field.IsReplay = replay;
        level.Data.Money = Fix64(-1);
        const Rig* rig = level.Field.BuyRig(Fix32(0));
        REQUIRE(rig);
        CHECK_FALSE(rig->Elbow().HasDrill);
    }
}

TEST_CASE("Two silos of a sufficient tier become a super silo with the contents of both") {
    SmallLevel level;
    Silo& left = *level.Field.BuySilo(Fix32(0));
    Silo& right = *level.Field.BuySilo(Fix32(100));
    CHECK_FALSE(level.Field.BuySuperSilo(left, right));  // refused, because both silos still need upgrades
    level.Field.UpgradeSilo(left);
    level.Field.UpgradeSilo(right);
    // Filled only after the upgrades, with different amounts, so that the sum of 220 proves that
    // both silos contributed.
    left.Supply.Oil = Fix64(150);
    right.Supply.Oil = Fix64(70);
    const int before = level.Money();
    SuperSilo* super = level.Field.BuySuperSilo(left, right);
    REQUIRE(super);
    // The new silo stands midway, at (0 + 100) / 2, and covers 20 to 80 with its half width of 30.
    // The rig tried at -20 below would cover -40 to 0, so only the old left silo, from -15 to 15,
    // can be in its way.
    CHECK(super->Position == 50);
    CHECK(super->Supply.Oil == 220);
    CHECK(left.Supply.Oil == 0);
    CHECK(level.Money() == before - 500);
    CHECK_FALSE(level.Field.BuySuperSilo(left, right));
    // No rig may be built where the old silos stand.
    CHECK_FALSE(RigFits(level.Field.Data(), level.Field.Config(), Fix32(-20)));
}

TEST_CASE("A silo can only become a refinery if it is offered, affordable and possible") {
    struct Case {
        const char* Why;
        std::function<void(SmallLevel&, Silo&)> Spoil;
    };
    // Each entry breaks one condition, where possible by the smallest amount: 301 oil exceeds the
    // refinery's storage of 300, and 599 is one short of the price. The neighbour at 30 just
    // touches the silo (15 + 15), but a refinery is wider and would need 20 + 15 = 35.
    const Case cases[] = {
        {"too much oil", [](SmallLevel&, Silo& silo) { silo.Supply.Oil = Fix64(301); }},
        {"no money", [](SmallLevel& l, Silo&) { l.Data.Money = Fix64(599); }},
        {"merged", [](SmallLevel&, Silo& silo) { silo.Merged = true; }},
        {"converted before", [](SmallLevel& l, Silo& silo) { l.Field.ConvertSiloToRefinery(silo); }},
        {"a neighbour too close", [](SmallLevel& l, Silo&) { l.Field.BuySilo(Fix32(30)); }},
    };
    for (const Case& c : cases) {
        CAPTURE(c.Why);
        SmallLevel level;
        Silo& silo = *level.Field.BuySilo(Fix32(0));
        c.Spoil(level, silo);
        // Taken after Spoil, because some entries spend money or create a refinery themselves. The
        // checks below concern only the refused attempt.
        const int before = level.Money();
        const int refineries = level.Data.Refineries.Count();
        bool told = false;
        const auto listening = level.Field.SiloConversionFailed.Subscribe([&](Level&, const auto&) { told = true; });
        CHECK_FALSE(level.Field.ConvertSiloToRefinery(silo));
        CHECK(told);
        CHECK(level.Money() == before);
        CHECK(level.Data.Refineries.Count() == refineries);
    }
    LevelConfig rules = SmallLevel::Rules();
    // A conversion price of zero means that conversion is not offered, not that it is free.
    rules.SiloConversionPrice = Fix32::Zero();
    SmallLevel locked(rules);
    CHECK_FALSE(locked.Field.ConvertSiloToRefinery(*locked.Field.BuySilo(Fix32(0))));

    SmallLevel level;
    Silo& silo = *level.Field.BuySilo(Fix32(0));
    silo.Supply.Oil = Fix64(120);
    REQUIRE(level.Field.ConvertSiloToRefinery(silo));
    CHECK(level.Data.Refineries[0].OilSupply == 120);
    CHECK(UnsoldSupply(level.Data, level.Field.ReplayVersion).Oil == 120);  // the oil was moved, not duplicated
}

namespace {
// Expects a level without refineries and with free ground at 0, because it takes the first
// refinery. A converted silo starts switched off, so a single toggle turns it on, after its
// supplies are set.
Refinery& RunningRefinery(SmallLevel& level, int oil, int water) {
    level.Field.ConvertSiloToRefinery(*level.Field.BuySilo(Fix32(0)));
    Refinery& refinery = level.Data.Refineries[0];
    refinery.OilSupply = Fix64(oil);
    refinery.WaterSupply = Fix64(water);
    level.Field.ToggleRefineryEnabled(refinery);
    return refinery;
}
}  // namespace

TEST_CASE("A refinery turns oil and water into petrol until one of them is used up") {
    SmallLevel level;
    Refinery& refinery = RunningRefinery(level, 100, 100);
    level.Ticks(16);  // 16 ticks are one second
    CHECK(refinery.OilSupply == 96);
    CHECK(refinery.WaterSupply == 99);
    CHECK(refinery.PetrolSupply == 2);
    // The remaining 96 oil lasts 24 seconds, so a minute is more than enough. All 100 oil would
    // give 50 petrol; the check for more than 49 allows for rounding.
    level.Ticks(16 * 60);
    CHECK(refinery.OilSupply >= 0);
    CHECK(refinery.PetrolSupply > 49);
    CHECK_FALSE(refinery.IsProducingPetrol);
}

TEST_CASE("A refinery without water burns oil, explodes, leaks and can be repaired") {
    LevelConfig rules = SmallLevel::Rules();
    rules.RefineryOilLeakRate = Fix32(4);
    rules.SpillageFineFactor = Fix32(1);
    rules.SpillageFineInitial = Fix32(0);
    rules.SpillageFinePerUnit = Fix32(2);
    // Together with the boost, this speeds up the refinery so much that its 20 oil is used up
    // within the few ticks below.
    rules.RefinerySpeedMultiplier = Fix32(3);
    SmallLevel level(rules);
    Refinery& refinery = RunningRefinery(level, 20, 0);
    level.Field.SetRefineryBoosted(refinery, true);
    std::string story;
    // Builds a handler that appends its word to the story. The word is captured by value because
    // the parameter is gone once note returns, while the story outlives the subscriptions.
    const auto note = [&](const char* word) { return [&story, word](Level&, const auto&) { story += word; }; };
    Base::Subscriptions listening;
    listening += refinery.Exploded.Subscribe(note("bang "));
    listening += refinery.OverheatingStopped.Subscribe(note("cool "));
    listening += refinery.BoostedStateChanged.Subscribe(note("unboosted "));
    listening += refinery.EnabledStateChanged.Subscribe(note("off"));
    for (int i = 0; i < 20; ++i) {
        level.Ticks(1);
        CHECK(refinery.OilSupply >= 0);  // the supply never becomes negative, although the rules would use more oil
    }
    // Comparing the whole text checks the order of the events and also that none of them came
    // twice.
    CHECK(story == "bang cool unboosted off");
    // The refinery is now off, so the loss comes from the leak alone: 4 in one second. The fine is
    // 4 * 2 = 8, as the initial fine is 0 and the factor 1.
    refinery.OilSupply = Fix64(20);
    level.Ticks(16);
    CHECK(refinery.OilSupply == 16);
    CHECK(level.Field.Stats->DaySpillage[0] == 4);
    CHECK(level.Field.Stats->SpillageFine == 8);
    // A destroyed refinery refuses the boost. Repair works once, is refused when there is nothing
    // left to repair, and does not switch the refinery back on.
    level.Field.SetRefineryBoosted(refinery, true);
    CHECK_FALSE(refinery.Boosted);
    CHECK(level.Field.RepairRefinery(refinery));
    CHECK_FALSE(level.Field.RepairRefinery(refinery));
    CHECK_FALSE(refinery.Enabled);
}
