/*
 * Checks how heat enters joints from lava, travels through pipes and is spent on turning oil into
 * gas, and how a closed ring of pipes makes the gas well inside it grow. HotRules sets round
 * factors so that a tick can be calculated by hand, and Ring builds the smallest possible loop.
 * Growth by a ring is found by FindThermalGrowth and then applied by ticks, so most ring tests
 * search again after they change the field.
 */
#include "tests/core/level/PipeField.hpp"

using namespace Gushmere;

namespace {

// With these factors, a tick in lava adds 0.5, cooling takes 0.1, and a pipe loses a hundredth of
// the conducted heat per unit of length.
LevelConfig HotRules() {
    LevelConfig rules = PipeField::Rules();
    rules.ElbowLavaHeat = Fix32::Half();
    rules.ElbowHeatCooldownFactor = Fix32::Ratio10(1);
    rules.HeatTransferFactor = Fix32::Half();
    rules.PipeHeatCooldownFactorPerLength = Fix32::Ratio100(1);
    return rules;
}

// Three closed joints that surround the point (0, 150).
struct Ring {
    Elbow& A;
    Elbow& B;
    Elbow& C;
    explicit Ring(PipeField& field) : A(field.Elbow(-60, 110)), B(field.Elbow(60, 110)), C(field.Elbow(0, 220)) {
        A.Closed = B.Closed = C.Closed = true;
        // In a field without other pipes, these get the indices 0 to 2, and tests read the ring's
        // state from pipe 0. All three joints must be closed, because opening one ends the growth.
        field.Pipe(A, B);
        field.Pipe(B, C);
        field.Pipe(C, A);
    }
};

}  // namespace

TEST_CASE("Lava heats a joint, and a pipe conducts the heat") {
    PipeField field(HotRules());
    field.Lava(-20, 40, 20, 70);
    // The well lies within the lava, so the joint in it must stay cold although lava surrounds it.
    field.Well(2, 62, 5, {});
    Elbow& hot = field.Elbow(-10, 50);
    Elbow& cold = field.Elbow(40, 50);
    Elbow& inWell = field.Elbow(2, 62);
    // The pipe starts at the cold joint, so the heat has to flow against the pipe's direction.
    field.Pipe(cold, hot);
    field.Ticks(1);
    CHECK(hot.Heat == Fix32::Half());
    CHECK(inWell.Heat == 0);
    // A quarter of the heat flows through the pipe, but half of it gets lost. Both joints also cool down.
    field.Ticks(1);
    // The hot joint: 0.5 - 0.25 conducted - 0.1 cooling + 0.5 from the lava = 0.65. The pipe is 50
    // long and loses half, so 0.125 arrives at the other joint, and cooling leaves 0.025.
    CHECK(hot.Heat.Float() == doctest::Approx(0.65).epsilon(0.001));
    CHECK(cold.Heat.Float() == doctest::Approx(0.025).epsilon(0.01));
    field.Ticks(20);
    // Lava adds more than cooling removes, so without an upper limit the heat would rise beyond 1.
    CHECK(hot.Heat <= Fix32::One());
}

TEST_CASE("A closed hot joint turns its well's oil into gas") {
    LevelConfig rules = HotRules();
    rules.HeatConversionAmount = Fix32(8);
    rules.HeatConversionCost = Fix32::Half();
    rules.HeatConversionEfficiency = Fix32::One();
    rules.HeatConversionDelay = Fix32(3);
    rules.ElbowConverterToggleDelay = Fix32(2);
    rules.OilSupplyMargin = Fix32(1);
    PipeField field(rules);
    Well& well = field.Well(0, 100, 20, Container::OilSupply(Fix64(20)));
    Elbow& first = field.Elbow(0, 100);
    Elbow& second = field.Elbow(8, 100);
    for (Elbow* elbow : {&first, &second}) {
        elbow->Closed = true;
        elbow->Heat = Fix32::One();
    }
    field.Ticks(1);
    // Only one joint per well converts at a time, even if several are closed and hot.
    CHECK(first.Converter());
    CHECK_FALSE(second.Converter());
    // The conversion takes 8 of the 20 units of oil and, at full efficiency, yields 8 units of
    // gas.
    CHECK(well.Supply == Container{Fix64(12), Fix64(8), {}, {}});
    field.Ticks(2);
    CHECK(well.Supply.Gas == 8);  // the next conversion must wait for HeatConversionDelay
    // The conversion and the cooling have used up heat, so the joint is heated again. The fourth
    // tick then converts, three ticks after the first conversion.
    first.Heat = Fix32::One();
    field.Ticks(1);
    CHECK(well.Supply.Gas == 16);

    // The second joint was ready all along and takes over once the first one is open.
    first.Closed = false;
    field.Ticks(1);
    CHECK_FALSE(first.Converter());
    CHECK(second.Converter());
}

TEST_CASE("A ring of closed joints makes the gas well inside grow") {
    LevelConfig rules = PipeField::Rules();
    rules.ThermalGasGrowth = Fix32(100);
    PipeField field(rules);
    Well& well = field.Well(0, 150, 10, Container::GasSupply(Fix64(100)));
    Ring ring(field);
    int found = 0, again = 0, ended = 0;
    // The three counters tell a new ring from one that is already known: a repeated search must
    // raise `again` but not `found`.
    const auto s1 = field.Level->ThermalGrowthFound.Subscribe([&](Level&, const auto& args) {
        ++found;
        CHECK(args.EnclosingPipes.size() == 3);
        CHECK(&args.TargetWell == &well);
    });
    const auto s2 = field.Level->ThermalGrowthExistingFound.Subscribe([&](Level&, const auto&) { ++again; });
    const auto s3 = field.Level->ThermalGrowthEnded.Subscribe([&](Level&, const auto&) { ++ended; });

    field.Level->FindThermalGrowth();
    CHECK(found == 1);
    CHECK(well.ThermalGrowth > 0);
    CHECK(field.Data.Pipes[0].Loops);
    field.Level->FindThermalGrowth();
    CHECK(again == 1);

    const Fix32 radius = well.Radius;
    field.Ticks(1);
    CHECK(well.Radius > radius);
    CHECK(well.Supply.Gas > 100);

    // Each subcase runs the whole test again from the top, so it starts with an intact ring and
    // `ended` at 0. Here no search is called, so ToggleElbow itself must end the growth.
    SUBCASE("the growth ends when the ring is opened") {
        REQUIRE(field.Level->ToggleElbow(ring.B));
        CHECK(ended == 1);
        CHECK(well.ThermalGrowth == 0);
        CHECK_FALSE(field.Data.Pipes[0].Loops);
    }
    SUBCASE("two wells in one ring don't grow") {
        field.Well(0, 180, 10, Container::GasSupply(Fix64(100)));
        field.Level->FindThermalGrowth();
        CHECK(well.ThermalGrowth == 0);
        CHECK(ended == 1);
    }
    SUBCASE("a pipe that ends inside the ring changes nothing") {
        const Fix32 before = well.ThermalGrowth;
        Elbow& inside = field.Elbow(20, 130);
        inside.Closed = true;
        // The pipe leads to a dead end, so it encloses nothing. It must neither join the loop nor
        // change the growth by so much as a rounding error.
        Pipe& spur = field.Pipe(ring.B, inside);
        field.Level->FindThermalGrowth();
        CHECK(well.ThermalGrowth == before);
        CHECK_FALSE(spur.Loops);
    }
    SUBCASE("a well with a pipe through it doesn't grow") {
        // Both joints are outside the well, whose radius is about 10, and only the pipe between
        // them crosses it.
        field.Pipe(field.Elbow(-30, 150), field.Elbow(30, 152));
        field.Ticks(1);
        CHECK_FALSE(well.ThermalGrowthPossible());
    }
}

TEST_CASE("A smaller ring heats more") {
    LevelConfig rules = PipeField::Rules();
    rules.ThermalGasGrowth = Fix32(1);
    Fix32 growth[2];
    for (const int size : {0, 1}) {
        PipeField field(rules);
        Well& well = field.Well(0, 150, 10, Container::GasSupply(Fix64(100)));
        const int r = size == 0 ? 20 : 100;
        Elbow* corners[] = {&field.Elbow(-r, 150 - r), &field.Elbow(r, 150 - r), &field.Elbow(r, 150 + r),
                            &field.Elbow(-r, 150 + r)};
        // The modulo connects the last corner to the first and closes the square.
        for (int i = 0; i < 4; ++i) {
            corners[i]->Closed = true;
            field.Pipe(*corners[i], *corners[(i + 1) % 4]);
        }
        field.Level->FindThermalGrowth();
        // A square's outline is 8 * r, so dividing by r removes the effect of the pipe length. If
        // growth depended on length alone, both results would be equal; the smaller ring must come
        // out higher.
        growth[size] = well.ThermalGrowth * 100 / r;  // the growth per unit of pipe length
    }
    CHECK(growth[0] > growth[1]);
}
