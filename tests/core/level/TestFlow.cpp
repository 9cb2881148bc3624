/*
 * Checks how oil and other products move between joints, wells and rigs. The first tests follow
 * single pipes with amounts that can be calculated by hand. The last one builds the same random
 * network twice, lets the game advance one copy and PlainFlows the other, and compares flows and
 * supplies after each tick. The results have to be identical, so the order of steps and the
 * rounding in PlainFlows are as important as its formulas.
 */
#include <random>

#include "tests/core/level/PipeField.hpp"

using namespace Gushmere;

TEST_CASE("Flow adjusts to half of the difference, by half of the distance per step") {
    struct Case {
        std::string Name;
        int Start, End, Moved;
        int Tier = 0;
    };
    // For 100 and 0, half of the difference is 50, and the flow covers half of the way from 0 to
    // 50, which is 25. For 200 and 0 it would be 50, but the narrow pipe is limited to 40. Uphill
    // flows are negative, since they run from the end to the start.
    for (const Case& c : {Case{"downhill", 100, 0, 25}, Case{"uphill", 0, 100, -25}, Case{"level", 50, 50, 0},
                          Case{"a narrow pipe", 200, 0, 40}, Case{"a wider pipe", 200, 0, 50, 1}}) {
        CAPTURE(c.Name);
        PipeField field;
        Elbow& start = field.Elbow(0, 50);
        Elbow& end = field.Elbow(30, 50);
        Pipe& pipe = field.Pipe(start, end);
        pipe.Tier = c.Tier;
        start.Supply.Oil = Fix64(c.Start);
        end.Supply.Oil = Fix64(c.End);
        field.Ticks(1);
        CHECK(pipe.Flow.Oil == c.Moved);
        CHECK(start.Supply.Oil == c.Start - c.Moved);
        CHECK(end.Supply.Oil == c.End + c.Moved);
    }
}

TEST_CASE("Closing a joint immediately stops its pipes' flow") {
    PipeField field;
    Elbow& start = field.Elbow(0, 50);
    Elbow& end = field.Elbow(30, 50);
    Pipe& pipe = field.Pipe(start, end);
    start.Supply.Oil = Fix64(100);
    field.Ticks(1);
    const Fix64 flow = pipe.Flow.Oil;
    field.Level->ToggleElbow(end);
    field.Ticks(1);
    // The first tick moved 25. The second moves nothing, although the pipe still has a flow.
    CHECK(start.Supply.Oil == 75);
    CHECK(pipe.Flow.Oil > 0);  // the flow decreases gradually instead of stopping at once
    CHECK(pipe.Flow.Oil < flow);
}

TEST_CASE("Oil rises from the well into the rig") {
    PipeField field;
    Rig& rig = field.Rig(0);
    Well& well = field.Well(0, 60, 20, Container::OilSupply(Fix64(150)));
    Elbow& bottom = field.Elbow(0, 60);
    field.Pipe(rig.Elbow(), bottom);
    field.Ticks(1);
    // The joint takes 100 of the well's 150 in one tick, and the rest stays in the well for now.
    CHECK(bottom.Supply.Oil == 100);
    CHECK(well.Supply.Oil == 50);
    CHECK(bottom.LastWellTransfer.Oil == 100);
    field.Ticks(40);
    CHECK(rig.Supply.Oil == 100);  // the rig is full, so the rest stays in the joint
    // Nothing may be lost or created on the way up, so the four supplies still add up to the
    // initial 150.
    CHECK(rig.Supply.Oil + rig.Elbow().Supply.Oil + bottom.Supply.Oil + well.Supply.Oil == 150);
}

TEST_CASE("A rig discards amounts that are too small") {
    LevelConfig rules = PipeField::Rules();
    for (const int margin : {5, 6}) {
        rules.OilSupplyMargin = Fix32(margin);
        PipeField field(rules);
        Rig& rig = field.Rig(0);
        rig.Supply.Oil = Fix64(90);
        rig.Elbow().Supply = {Fix64(15), Fix64(3), Fix64(4), {}};
        field.Ticks(1);
        CHECK(rig.Supply.Oil == 100);
        // The rig has room for 10 of the 15, which leaves 5 in the joint. This is kept with a
        // margin of 5 and discarded with 6, so an amount equal to the margin stays.
        CHECK(rig.Elbow().Supply.Oil == (margin == 5 ? 5 : 0));
        CHECK(rig.Elbow().Supply.Gas == 0);
        CHECK(rig.LastElbowTransfer.Water == 4);
    }
}

// A simple but slow implementation of the flow rules, with which the game's results are compared.
namespace {
// Works directly on the data of a level that the game itself doesn't advance. Both members are
// references, so the level has to outlive this object.
struct PlainFlows {
    const Level& Field;
    LevelData& Data;

    void Tick() {
        // Old flows fade by a tenth before anything else, including those of pipes that are closed
        // or destroyed.
        for (Pipe& pipe : Data.Pipes) pipe.Flow = pipe.Flow * Fix64(0.9);
        const Fix64 capacity(Field.Config().ElbowOilStorage);
        for (const Elbow& elbow : Data.Elbows)
            for (Pipe& pipe : Data.Pipes)
                if (Moves(pipe)) Seek(elbow, pipe);
        // Incoming flows are reduced before outgoing ones, and the joints are visited in list
        // order. A later joint already sees the flows that an earlier one has scaled, so another
        // order would give other results.
        for (const Elbow& elbow : Data.Elbows) {
            const Fix64 wanted = Total(elbow, true);
            // The comparison uses floating point, while the factor is calculated in Fix64. When
            // both sides are almost equal, this decides whether the flows are scaled at all.
            if (wanted.Float() > capacity.Float() - elbow.Supply.Oil.Float())
                Scale(elbow, true, (capacity - elbow.Supply.Oil) / wanted);
        }
        for (const Elbow& elbow : Data.Elbows) {
            const Fix64 wanted = Total(elbow, false);
            // If 60 would leave a joint that holds 30, the flows are multiplied by 30 / 60 = 0.5,
            // so that the supply can't become negative.
            if (wanted > elbow.Supply.Oil) Scale(elbow, false, elbow.Supply.Oil / wanted);
        }
        for (Pipe& pipe : Data.Pipes) {
            if (!Moves(pipe)) continue;
            // Supplies change only after all flows are final. The same amount is subtracted and
            // added, which keeps the total constant.
            pipe.StartElbow().Supply -= pipe.Flow;
            pipe.EndElbow().Supply += pipe.Flow;
        }
    }

private:
    static bool Moves(const Pipe& pipe) {
        return !pipe.Destroyed && !pipe.Upgrading && pipe.Done && !pipe.StartElbow().Closed && !pipe.EndElbow().Closed;
    }
    // Called for both ends of a pipe, but only the fuller one has a positive difference and acts.
    // The flow is only ever pulled towards the target. If it already exceeds the target, it is
    // left to fade.
    void Seek(const Elbow& elbow, Pipe& pipe) const {
        const Fix64 limit(GetPipeOilTransferSpeed(Field.Config(), pipe));
        Fix64& flow = pipe.Flow.Oil;
        if (&elbow == &pipe.StartElbow()) {
            const Fix64 half = (elbow.Supply.Oil - pipe.EndElbow().Supply.Oil) * Fix64::Half();
            if (half > 0 && flow < half) flow = Fix64::Min(flow + (half - flow) * Fix64::Half(), limit);
        } else if (&elbow == &pipe.EndElbow()) {
            const Fix64 half = (elbow.Supply.Oil - pipe.StartElbow().Supply.Oil) * Fix64::Half();
            if (half > 0 && flow > -half) flow = Fix64::Max(flow + (-half - flow) * Fix64::Half(), -limit);
        }
    }
    // A positive flow runs from the start to the end, so it leaves the first joint and enters the
    // second. A flow of zero matches neither direction.
    static bool Matches(const Elbow& elbow, const Pipe& pipe, bool entering) {
        if (&elbow == &pipe.StartElbow()) return entering ? pipe.Flow.Oil < 0 : pipe.Flow.Oil > 0;
        if (&elbow == &pipe.EndElbow()) return entering ? pipe.Flow.Oil > 0 : pipe.Flow.Oil < 0;
        return false;
    }
    // Pipes that can't move anything at present are included, so their remaining flow still takes
    // a share of the limit.
    Fix64 Total(const Elbow& elbow, bool entering) const {
        Fix64 total;
        for (const Pipe& pipe : Data.Pipes)
            if (Matches(elbow, pipe, entering)) total += Fix64::Abs(pipe.Flow.Oil);
        return total;
    }
    void Scale(const Elbow& elbow, bool entering, Fix64 scale) {
        for (Pipe& pipe : Data.Pipes)
            if (Matches(elbow, pipe, entering)) pipe.Flow.Oil *= scale;
    }
};

// Creates a random network with overfull, empty and closed joints, upgrades and removed pipes.
void BuildRandomNetwork(PipeField& field, unsigned seed) {
    // The generator's sequence is fixed by the standard, so a seed gives both copies the same
    // network. Plain remainders are used because the results of the standard distributions depend
    // on the library.
    std::mt19937 random(seed);
    const auto chance = [&](unsigned percent) { return random() % 100 < percent; };
    std::vector<Elbow*> elbows;
    for (int i = 0; i < 12; ++i) {
        elbows.push_back(&field.Elbow(static_cast<int>(i) * 10, 50 + i % 3 * 10));
        // The smaller shift gives amounts 128 times smaller, so nearly empty joints occur next to
        // full ones.
        elbows.back()->Supply.Oil = Fix64::FromRaw(static_cast<int64_t>(random() % 130) << (chance(50) ? 32 : 25));
        elbows.back()->Closed = chance(8);
    }
    for (size_t a = 0; a < elbows.size(); ++a) {
        // Ordered pairs are drawn, so two joints can be connected by two pipes in opposite
        // directions.
        for (size_t b = 0; b < elbows.size(); ++b) {
            if (a == b || !chance(12)) continue;
            Pipe& pipe = field.Pipe(*elbows[a], *elbows[b]);
            pipe.Tier = static_cast<int>(random() % 3);
            // Subtracting 2^31 centres the value around zero, which gives flows in both
            // directions. The shift varies their size by a factor of up to 256.
            pipe.Flow.Oil = Fix64::FromRaw((static_cast<int64_t>(random()) - (int64_t{1} << 31)) << (random() % 9));
            if (chance(5)) pipe.Destroy();
        }
    }
}
}  // namespace

TEST_CASE("Flows in any network equal those of the reference algorithm exactly") {
    for (unsigned seed = 0; seed < 200; ++seed) {
        PipeField field;
        PipeField plain;
        BuildRandomNetwork(field, seed);
        BuildRandomNetwork(plain, seed);
        PlainFlows flows{*plain.Level, plain.Data};
        // Errors can build up over several ticks, so the copies run side by side and the first
        // difference ends the test with its seed, tick and pipe.
        for (int tick = 0; tick < 25; ++tick) {
            field.Ticks(1);
            flows.Tick();
            for (int i = 0; i < field.Data.Pipes.Count(); ++i)
                REQUIRE_MESSAGE(field.Data.Pipes[i].Flow.Oil == plain.Data.Pipes[i].Flow.Oil,
                                "seed " << seed << ", tick " << tick << ", pipe " << i);
            for (int i = 0; i < field.Data.Elbows.Count(); ++i)
                REQUIRE(field.Data.Elbows[i].Supply.Oil == plain.Data.Elbows[i].Supply.Oil);
        }
    }
}
