#include "client/level/Finds.hpp"

#include <random>

#include "client/foundation/content/Rules.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

// LANDS=1000 asks so many.
TEST_CASE("A newcomer who builds a rig where a dowser waves gets oil, whatever stands there already") {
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
        while (data.Silos.Count() < 2) level->BuySilo(anywhere());
        const Dowser* dowser = nullptr;
        while (!dowser) dowser = level->BuyDowser(anywhere());
        while (!dowser->Done) level->DoTick();
        const Well* oil = dowser->TargetWellIndex < 0 ? nullptr : &data.Wells[dowser->TargetWellIndex];
        if (!oil) continue;
        ++finds;
        const Rig* rig = level->BuyRig(FindRigSite(*level, dowser->Position));
        REQUIRE(rig);
        const auto shown = FindOf(*level, *rig);
        if (shown && StandsAside(*level, *rig, *shown)) {
            ++aside;
            CHECK(shown->Oil->Supply.Oil > 0);
            continue;
        }
        missed += Fix32::Abs(rig->Position - oil->Position.I) >= oil->Radius;  // straight down
    }
    MESSAGE(finds << " finds, " << aside << " rigs beside them, " << missed << " would dig in vain");
    CHECK(finds > 0);
    CHECK(missed * 10 <= finds);  // small wells lie beside the mark
}
