/*
 * Runs single ticks on small hand-built fields to check how heated gas wells grow and how rigs
 * lose what they can't hold. HotWell prepares a full gas well with a closed, hot joint in its
 * middle, and tests then change one condition and tick. Heat is consumed along the way, so a test
 * that expects another step must call Heat again before the next tick.
 */
#include "tests/core/level/PipeField.hpp"

using namespace Gushmere;

namespace {

// A gas well with a hot converter, and objects that may obstruct the well's growth.
struct HotWell : PipeField {
    // The references point to objects of the field. Gas is declared before Converter, so the well
    // exists when the joint is placed at the same position.
    Gushmere::Well& Gas;
    Gushmere::Elbow& Converter;

    static LevelConfig HeatRules() {
        LevelConfig rules = Rules();
        rules.HeatGasGrowth = Fix32(200);
        rules.HeatGrowthThreshold = Fix32::One();
        return rules;
    }
    HotWell()
        : PipeField(HeatRules()),
          Gas(PipeField::Well(0, 150, 20, Container::GasSupply(Fix64(1000)))),
          Converter(PipeField::Elbow(0, 150)) {
        // Storage equals supply, so the well starts full and the next heated tick makes it grow
        // instead of filling it.
        Gas.Storage.Gas = Fix64(1000);
        Converter.Closed = true;
        Heat();
    }
    // This is exactly HeatGrowthThreshold, so reaching the threshold is enough.
    void Heat() { Converter.Heat = Fix32::One(); }
};

}  // namespace

TEST_CASE("A hot gas well fills first, then grows") {
    HotWell field;
    // With 50 units of space left, the first tick only fills the well and its radius stays at 20.
    // The second adds almost 200 to the storage of 1000. Storage grows with the square of the
    // radius, and the square root of 1.2 is about 1.0954, so the radius becomes about 21.9 and the
    // top corner moves up by the difference.
    field.Gas.Supply.Gas = Fix64(950);
    field.Ticks(1);
    CHECK(field.Gas.Supply.Gas == 1000);
    CHECK(field.Gas.Radius == 20);
    field.Heat();
    field.Ticks(1);
    CHECK(field.Gas.Storage.Gas.Float() == doctest::Approx(1199.8).epsilon(0.001));
    CHECK(field.Gas.Supply.Gas == field.Gas.Storage.Gas);
    CHECK(field.Gas.Radius.Float() == doctest::Approx(20 * 1.0954).epsilon(0.001));
    CHECK(field.Gas.Corners[0].J.Float() == doctest::Approx(150 - 20 * 1.0954).epsilon(0.001));
    field.Ticks(1);  // the well doesn't grow any further, because the heat is used up
    CHECK(field.Gas.Storage.Gas.Float() == doctest::Approx(1199.8).epsilon(0.001));
}

TEST_CASE("What prevents a hot gas well from growing") {
    struct Case {
        std::string Name;
        void (*Place)(HotWell&);
        bool AlsoThermal;
    };
    // The joint lies about 18.2 from the well's middle, within its radius of 20, and blocks only
    // growth by heat. The other well just touches: 20 + 16 = 36, exactly the distance between the
    // two. The lava begins at 19, one unit inside the circle, and the last case lifts a corner
    // above the surface.
    const Case cases[] = {
        {"an elbow beside it", [](HotWell& f) { f.Elbow(3, 168); }, false},
        {"another well", [](HotWell& f) { f.Well(0, 186, 16, Container::OilSupply(Fix64(1))); }, true},
        {"lava", [](HotWell& f) { f.Lava(19, 130, 60, 170); }, true},
        {"the surface", [](HotWell& f) { f.Gas.Corners[0].J = Fix32(-1); }, true},
    };
    for (const Case& c : cases) {
        CAPTURE(c.Name);
        HotWell field;
        c.Place(field);
        field.Ticks(1);
        CHECK(field.Gas.Radius == 20);
        CHECK_FALSE(field.Gas.HeatGrowthPossible());
        CHECK(field.Gas.ThermalGrowthPossible() == !c.AlsoThermal);
    }
}

TEST_CASE("A rig that stays too full spills after a grace period") {
    LevelConfig rules = PipeField::Rules();
    rules.RigSpillageChance = Fix32(1);
    rules.SpillageFineFactor = Fix32(1);
    rules.SpillageFinePerUnit = Fix32(2);
    PipeField field(rules);
    Rig& rig = field.Rig(0);
    rig.Supply.Oil = Fix64(80);
    field.Ticks(2);
    CHECK(rig.OverflowTimer == 0);  // a supply exactly at the limit doesn't count as an overflow
    // The limit is 80. Two ticks at 95 change nothing, and the third removes the excess of 15,
    // which costs 15 * 2 = 30. The tick after that resets the timer, so a new overflow gets the
    // full grace period again.
    rig.Supply.Oil = Fix64(95);
    field.Ticks(2);
    CHECK(rig.Supply.Oil == 95);
    field.Ticks(1);
    CHECK(rig.Supply.Oil == 80);
    CHECK(rig.TotalSpillage == 15);
    CHECK(field.Level->Stats->DaySpillage[0] == 15);
    CHECK(field.Level->Stats->SpillageFine == 30);
    field.Ticks(1);
    CHECK(rig.OverflowTimer == 0);
    rig.Supply.Oil = Fix64(95);
    field.Ticks(2);
    CHECK(rig.Supply.Oil == 95);  // no oil is lost yet, because the grace period has started again
}

TEST_CASE("Gas and water leave a rig immediately") {
    PipeField field;
    Rig& rig = field.Rig(0);
    // The second and third values are gas and water. One tick must report and remove both, without
    // adding to TotalSpillage.
    rig.Elbow().Supply = {{}, Fix64(5), Fix64(6), {}};
    Fix64 gas, water;
    const auto s1 = rig.RigSpilledGas.Subscribe([&](Level&, const auto& args) { gas = args.GasSpilled; });
    const auto s2 = rig.RigSpilledWater.Subscribe([&](Level&, const auto& args) { water = args.WaterSpilled; });
    field.Ticks(1);
    CHECK(gas == 5);
    CHECK(water == 6);
    CHECK(rig.Supply == Container::Empty());
    CHECK(rig.TotalSpillage == 0);
}
