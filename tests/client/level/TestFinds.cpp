#include "client/level/Finds.hpp"

#include <algorithm>
#include <random>

#include "client/foundation/content/Rules.hpp"
#include "client/level/pipes/MissedOil.hpp"
#include "client/level/views/FirstCourse.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

// The environment variable LANDS=1000 sets the number of lands to test.
TEST_CASE("A rig built where a dowser waves reaches oil, whatever was built there before") {
    const LevelGame game;
    int finds = 0, aside = 0, missed = 0;
    for (unsigned seed = 1; seed <= ReadNumber("LANDS", 100); ++seed) {
        CAPTURE(seed);
        std::mt19937 random(seed);
        const auto anywhere = [&] { return Fix32(static_cast<int>(random() % 700) - 350); };
        LevelGenInput land = LevelGame::SomeLand(50000);
        land.Seed = seed;
        const auto level = Level::Create(GetUsualRules(false), LevelGenConfig::Classic(), land, TenantLevelInput{},
                                         true, true, false, Level::LATEST_REPLAY_VERSION);
        const LevelData& data = level->Data();
        while (data.Rigs.Empty()) level->BuyRig(anywhere());
        // Gives the first rig a pipe. Otherwise the game would assume that this rig was built for the oil that the
        // dowser has found.
        while (data.Pipes.Empty()) level->BuyPipe(data.Rigs[0].Elbow(), {anywhere(), Fix32(40)});
        while (data.Silos.Count() < 2) level->BuySilo(anywhere());
        const Dowser* dowser = nullptr;
        while (!dowser) dowser = level->BuyDowser(anywhere());
        while (!dowser->Done) level->DoTick();
        const Well* oil = dowser->TargetWellIndex < 0 ? nullptr : &data.Wells[dowser->TargetWellIndex];
        if (!oil) continue;
        if (HasJoint(data, dowser->TargetWellIndex)) continue;  // the first rig's pipe has already reached this well
        ++finds;
        const auto fits = [&](Fix32 i) { return RigFits(data, level->Config(), i); };
        const Rig* rig = level->BuyRig(FindRoom(dowser->Position, Fix32(800), fits).value());
        REQUIRE(rig);
        if (rig->Position != dowser->Position) {  // another building is in the way
            ++aside;
            CHECK(GetFindOfRig(*level, *rig));
            continue;
        }
        // Counts rigs that aren't directly above their well.
        missed += Fix32::Abs(rig->Position - oil->Position.I) >= oil->Radius;
    }
    MESSAGE(finds << " finds, " << aside << " rigs beside them, " << missed << " would dig in vain");
    CHECK(finds > 0);
    CHECK(missed * 10 <= finds);  // some misses are expected: small wells may lie beside the dowser's place
}

TEST_CASE("On guided lands, each rig shows the path to its oil until it has a pipe") {
    LevelGame game;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand(50000);
    game.OpenLevel();
    bool& isGuided = LevelScript::Of(*game.Scene).IsGuided;
    isGuided = true;
    std::vector<const Rig*> rigs;
    for (const Well& well : game.Data().Wells) {
        if (well.Supply.Oil <= 0 || !RigFits(game.Data(), game.TheLevel().Config(), well.Position.I)) continue;
        game.Data().Ground.UncoverSquare(well.Position, Fix32(10), Fix32(10), Fix32(1000));
        rigs.push_back(game.TheLevel().BuyRig(well.Position.I));
        if (rigs.size() == 3) break;
    }
    REQUIRE(rigs.size() == 3);
    const auto countWays = [&] {
        game.Hand.Step(2);
        return std::ranges::count_if(game.Scene->GetRoot().GetAllBelow<FirstCourse>(),
                                     [](const FirstCourse* one) { return one->course->GetNode().IsActiveInScene(); });
    };
    CHECK(countWays() == 3);
    REQUIRE(game.TheLevel().BuyPipe(rigs[1]->Elbow(), {rigs[1]->Position, Fix32(60)}));
    CHECK(countWays() == 2);
    isGuided = false;
    CHECK(countWays() == 0);
}

TEST_CASE("Suggested silo positions leave room for the rigs of all finds") {
    const LevelGame game;
    for (unsigned seed = 1; seed <= ReadNumber("LANDS", 100) / 5; ++seed) {
        CAPTURE(seed);
        LevelGenInput land = LevelGame::SomeLand(50000);
        land.Seed = seed;
        const auto level = Level::Create(GetUsualRules(false), LevelGenConfig::Classic(), land, TenantLevelInput{},
                                         true, true, false, Level::LATEST_REPLAY_VERSION);
        const LevelData& data = level->Data();
        for (const int i : {-300, -100, 0, 100, 300}) level->BuyDowser(Fix32(i));
        while (std::ranges::any_of(data.Dowsers, [](const Dowser& one) { return !one.Done; })) level->DoTick();
        const auto hasRoom = [&](const Dowser& one) {
            return one.TargetWellIndex >= 0 && RigFits(data, level->Config(), one.Position);
        };
        const auto before = std::ranges::count_if(data.Dowsers, hasRoom);
        const Fix32 half = level->Config().SiloHalfWidth;
        const auto fits = [&](Fix32 i) { return SiloFits(data, level->Config(), i) && !BlocksFind(*level, i, half); };
        const auto place = FindRoom(data.Dowsers[2].Position, Fix32(800), fits);
        if (!place) continue;
        REQUIRE(level->BuySilo(*place));
        CHECK(std::ranges::count_if(data.Dowsers, hasRoom) == before);
    }
}
