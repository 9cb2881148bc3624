/*
 * Generates whole grounds from seeds and inputs, with the classic generator and the deep one, and
 * checks the result. RichInput describes a land with oil, two kinds of rock, lava, a diamond and
 * an artifact; Generate and GenerateDeep turn such a description into fresh level data. Since a
 * call builds its own data and random sequence, two runs can be compared directly, and loops over
 * many seeds can test rules that must hold for random grounds. The last cases cover inputs that
 * must throw and wells that are placed by hand.
 */
#include <algorithm>
#include <set>
#include <stdexcept>

#include "core/level/LevelBuilder.hpp"
#include "core/level/LevelGen.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/maths/Collision.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;

namespace {

// Two rich inputs differ only in their seed, so any difference between their grounds comes from
// the seed alone. The single diamond and the crown are checked again below, so a change here must
// be repeated there.
LevelGenInput RichInput(uint64_t seed) {
    LevelGenInput input = LevelGenInput::SampleInput(seed);
    input.OilSupply = 15000;
    input.RockAmount = 6;
    input.HardRockAmount = 3;
    input.LavaAmount = 4;
    input.HasDiamond = true;
    input.Artifact = "crown";
    return input;
}

// The level's random sequence is seeded from the same input as the generator, so the input and the
// version determine the whole result.
std::unique_ptr<LevelData> Generate(const LevelGenInput& input, int version = Level::LATEST_REPLAY_VERSION) {
    const LevelConfig rules = Testing::ClassicRules();
    auto data = std::make_unique<LevelData>(rules, LCPrng::GushmereClassic(input.Seed), std::nullopt);
    LevelGen::GenerateLevelData(*data, rules, LevelGenConfig::Classic(), input, version);
    return data;
}

// The version is fixed at 15 here. The caller supplies the rules, which lets a test spoil one rule
// before it generates.
std::unique_ptr<LevelData> GenerateDeep(const DeepModeLevelGenInput& input, const LevelConfig& rules) {
    auto data = std::make_unique<LevelData>(rules, LCPrng::GushmereClassic(input.Seed), std::nullopt);
    LevelGen::GenerateDeepModeLevelData(*data, rules, DeepModeLevelGenConfig::Classic(), input, 15);
    return data;
}

}  // namespace

TEST_CASE("The same input generates the same ground, which differs in recordings of older versions") {
    const LevelGenInput input = RichInput(42);
    const auto data = Generate(input);
    CHECK(FirstDifference(*data, *Generate(input)) == "");
    CHECK(HashLevel(*data) != HashLevel(*Generate(RichInput(43))));
    // Generation must leave the level's own random sequence at its start, so that the work done
    // for the ground doesn't shift the numbers that the running level draws later.
    CHECK(data->Random == LCPrng::GushmereClassic(42));

    // The input still asks for hard rock, but version 13 must produce none rather than refuse the
    // input. The missing petrol equilibrium and the wells without water belong to the same old
    // behaviour.
    const auto old = Generate(input, 13);
    CHECK(old->HardRockWells.empty());
    CHECK(old->Companies[0].PetrolEquilibrium == 0);
    CHECK(std::none_of(old->Wells.begin(), old->Wells.end(), [](const Well& well) { return well.Supply.Water > 0; }));
}

TEST_CASE("No two lands of a campaign have the same buyers' prices") {
    int shared = 0;
    for (uint64_t campaign = 0; campaign < 20; ++campaign) {
        // The seeds of consecutive lands are close together in the generator's sequence, but the buyers' prices must
        // still differ.
        LCPrng random = LCPrng::GushmereClassic(campaign);
        // A new set for each campaign means that equal prices in two different campaigns aren't
        // counted.
        std::set<std::vector<Fix32>> curves;
        for (int land = 0; land < 96; ++land) {
            const auto data = Generate(LevelGenInput::SampleInput(random.NextULong()));
            // The second part of insert's result is false if the curve is already in the set. Two
            // companies with equal OilPhases therefore add 1 to `shared`, whether they belong to
            // the same land or to different ones.
            for (int draws = 0; draws < 11; ++draws) random.Next();
            for (const Company& buyer : data->Companies) shared += !curves.insert(buyer.OilPhases).second;
        }
    }
    CHECK(shared == 0);
}

TEST_CASE("Generated grounds meet their requirements for many seeds") {
    const LevelConfig rules = Testing::ClassicRules();
    // J is 0 at the surface and grows with depth, so this is the deepest J that a player can see
    // at the start. The first well must lie no deeper and must contain oil.
    const Fix32 visible = rules.GroundVisibilityStartFactor * rules.LevelHeight;
    int molten = 0;
    for (uint64_t seed = 0; seed < 100; ++seed) {
        CAPTURE(seed);
        const auto data = Generate(RichInput(seed));
        // Too few wells end the test here, before the next lines access the first one.
        REQUIRE(data->Wells.Count() > 2);
        CHECK(data->Wells[0].Supply.Oil > 0);
        CHECK(data->Wells[0].Position.J <= visible);
        CHECK(data->Diamonds.Count() == 1);
        CHECK(data->Artifacts[0].Name == "crown");
        CHECK(data->Companies[0].Position == -data->Companies[1].Position);
        for (const Well& well : data->Wells) {
            CHECK(well.Corners.size() >= 4);
            CHECK_FALSE(LevelGen::LavaIntersectsCircle(*data, well.Position, well.Radius));
            for (const Well& other : data->Wells) {
                // A well is at distance 0 from itself and would fail the check. Other wells may
                // touch but not overlap: radii of 20 and 15 need a distance of at least 35.
                if (&well == &other) continue;
                CHECK(well.Position.DistanceTo(other.Position) >= well.Radius + other.Radius);
            }
        }
        for (const LavaWell& pool : data->LavaWells) {
            for (const auto& rock : data->RockWells) {
                // A rock with fewer triangles than destruction flags has lost pieces during
                // generation. The same rock is counted again for each pool, which is harmless,
                // because the final check only needs a total above zero to show that rock and lava
                // did meet in some of these grounds.
                molten += rock->Rocks.size() < rock->IsRockDestroyed.size();
                for (const Triangle& part : rock->Rocks) {
                    for (const GamePosition corner : {part.P1, part.P2, part.P3}) {
                        CHECK(std::none_of(pool.Lavas.begin(), pool.Lavas.end(), [&](const Triangle& lava) {
                            return Collision::PointInTriangle(corner, lava);
                        }));
                    }
                }
            }
        }
        // Hard rock is listed twice: in its own list and, as the same object, among all rocks.
        // Code that adds or removes a hard rock must keep both lists and the list of found flags
        // in step.
        for (const auto& rock : data->HardRockWells) {
            CHECK(rock->IsHardRock);
            CHECK(std::find(data->RockWells.begin(), data->RockWells.end(), rock) != data->RockWells.end());
        }
        CHECK(data->HardRockWellsFound->size() == data->HardRockWells.size());
    }
    CHECK(molten > 0);
}

TEST_CASE("An empty input generates an empty ground") {
    const auto data = Generate(LevelGenInput::EmptyInput());
    CHECK(data->Initialized);
    CHECK(data->Money == 0);
    CHECK(data->Wells.Empty());
    CHECK(data->Companies.Empty());
}

TEST_CASE("Deep grounds contain rocks, water and an increasing number of gems") {
    const LevelConfig rules = Testing::DeepRules();
    DeepModeLevelGenInput input;
    input.Seed = 5;
    input.RockSupplyPerCheckpoint = 6;
    input.WaterSupplyPerCheckpoint = 900;
    const auto data = GenerateDeep(input, rules);
    // Counts the gems of one checkpoint band. The lower end is included and the upper end isn't,
    // so a gem exactly on a border belongs to the deeper band only.
    const auto gemsIn = [&](int band) {
        const Fix32 top = rules.DeepModeCheckpointDist * band;
        return std::count_if(data->DeepModeGems.begin(), data->DeepModeGems.end(), [&](const DeepModeGem& gem) {
            return gem.Position.J >= top && gem.Position.J < top + rules.DeepModeCheckpointDist;
        });
    };
    REQUIRE(data->MaxDepthCheckpoints > 2);
    CHECK(gemsIn(0) == 1);
    CHECK(gemsIn(data->MaxDepthCheckpoints - 1) == 2);
    CHECK(data->RockWells.size() > static_cast<size_t>(data->MaxDepthCheckpoints));
    CHECK(std::all_of(data->Wells.begin(), data->Wells.end(), [](const Well& well) { return well.Supply.Oil == 0; }));

    const DeepModeLevelGenConfig shapes = DeepModeLevelGenConfig::Classic();
    // The layers are derived from the same input as the ground. The first gets the full 900 units
    // of water, the last gets less, and the last one must end exactly at the bottom of the level.
    const LayerInput first = LayerInput::FromDeepLayer(shapes, input, rules, 0);
    const LayerInput last = LayerInput::FromDeepLayer(shapes, input, rules, data->MaxDepthCheckpoints - 1);
    CHECK(first.StartingDepth == 0);
    CHECK(first.WaterSupply == 900);
    CHECK(last.WaterSupply < 900);
    CHECK(last.EndingDepth == rules.LevelHeight);
}

TEST_CASE("Land with impossible contents is refused immediately, with their names") {
    // Pairs a name with a pointer to the member, so one loop can overload the fields in turn. Each
    // turn starts from a new valid input, so the exception must name the one field that was
    // changed.
    for (const auto& [name, field] :
         {std::pair("OilSupply", &LevelGenInput::OilSupply), std::pair("GasSupply", &LevelGenInput::GasSupply),
          std::pair("WaterSupply", &LevelGenInput::WaterSupply), std::pair("RockAmount", &LevelGenInput::RockAmount),
          std::pair("HardRockAmount", &LevelGenInput::HardRockAmount),
          std::pair("LavaAmount", &LevelGenInput::LavaAmount)}) {
        LevelGenInput input = RichInput(1);
        input.*field = INT32_MAX;
        CHECK_THROWS_WITH_AS(Generate(input), doctest::Contains(name), UnplayableRules);
    }
    // This is more oil than the ground can hold, so the generator fills the ground as far as possible.
    LevelGenInput greedy = RichInput(1);
    greedy.OilSupply = 1'000'000;
    CHECK(Generate(greedy)->Wells.Count() > 3);

    LevelConfig rules = Testing::DeepRules();
    CHECK_THROWS_AS(GenerateDeep({.RockSupplyPerCheckpoint = 100}, rules), UnplayableRules);
    // A distance of zero, the smallest positive Fix32 and a thousandth of the height are all
    // refused. The last would divide the ground into about 1000 bands, so it isn't enough to
    // reject zero.
    for (const Fix32 tooClose : {Fix32::Zero(), Fix32::FromRaw(1), rules.LevelHeight / 1000}) {
        rules.DeepModeCheckpointDist = tooClose;
        CHECK_THROWS_WITH_AS(GenerateDeep({}, rules), doctest::Contains("DeepModeCheckpointDist"), UnplayableRules);
    }
}

TEST_CASE("A manually placed well is full of oil and always has the same shape") {
    const auto level = Testing::BareLevel(Testing::ClassicRules());
    const LevelGenConfig rules = LevelGenConfig::Classic();
    // Both wells have the same radius and position, so equal corners show that the shape doesn't
    // depend on how many wells were placed before. `one` is still read after the second call, so
    // adding a well must keep references to earlier wells valid.
    const Well& one = LevelBuilder::AddWell(*level, rules, Fix32(30), {0, 100});
    const Well& two = LevelBuilder::AddWell(*level, rules, Fix32(30), {0, 100});
    CHECK(one.Supply.Oil == one.Storage.Oil);
    CHECK(one.Corners == two.Corners);
    LCPrng random;
    // A well that has already been placed can't be given a shape again.
    CHECK_THROWS_AS(LevelGen::GenerateWellShape(level->Data().Wells[0], LevelGenConfig::Classic(), random),
                    std::logic_error);
}
