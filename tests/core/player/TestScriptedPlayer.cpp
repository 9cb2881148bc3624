/*
 * Lets scripted play styles play generated levels. The first test records each level, replays the
 * recording and compares both final states. The second uses the profits to check that the classic
 * rules reward reasonable play but not idleness.
 */
#include <fstream>
#include <sstream>

#include "core/level/ConfigModifiers.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/Replay.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"

using namespace Gushmere;

namespace {
LevelConfig Rules(const char* name) {
    std::ostringstream text;
    text << std::ifstream(SourceFolder + "/data/rules/Configs/level/" + name + ".json").rdbuf();
    return FromJson<LevelConfig>(text.str());
}

// The supplies and obstacles are fixed, so levels under the same rules differ only by their seed.
std::unique_ptr<Level> NewLevel(const LevelConfig& rules, int seed, bool recording) {
    LevelGenInput input;
    input.Seed = static_cast<uint64_t>(seed);
    input.StartingMoney = 2000;
    input.OilSupply = 14000;
    input.GasSupply = 1500;
    input.WaterSupply = 3000;
    input.RockAmount = 3;
    input.LavaAmount = 1;
    return Level::Create(rules, LevelGenConfig::Classic(), input, std::nullopt, recording, true, false,
                         Level::LATEST_REPLAY_VERSION);
}
}  // namespace

TEST_CASE("Any level's recording ends in the same state") {
    LevelConfig rules = Rules("underground");
    // At 350 each, with 2000 to start with, silo conversions and refineries are within reach of
    // the play styles. The count at the end confirms that some were built.
    ConfigReplacer("SiloConversionPrice", Fix32(350)).Apply(rules);
    ConfigReplacer("RefineryPrice", Fix32(350)).Apply(rules);
    // The radius is given as its square, so 10000 means 100.
    ConfigReplacer("MoleWaterRadiusSquared", Fix32(10000)).Apply(rules);
    rules.CompanySwitchAvailable = rules.CompanyElbowAvailable = {Fix32(1), Fix32(1)};
    int refineries = 0;
    for (const PlayStyle& style : PlayStyles()) {
        for (int seed = 1; seed <= 3; ++seed) {
            CAPTURE(style.Name);
            CAPTURE(seed);
            const auto level = NewLevel(rules, seed, true);
            PlayLevel(*level, style);
            const auto replay = Replay::FromData(level->Replay, 0);
            replay->DoTicksUntilLevelDone();
            // An empty text means that no difference was found.
            CHECK(FirstDifference(replay->Level().Data(), level->Data()) == "");
            refineries += level->Data().Refineries.Count();
        }
    }
    CHECK(refineries > 0);  // makes sure that the test covers refineries
}

TEST_CASE("On ordinary land, inactivity makes no profit and reasonable play does") {
    const LevelConfig rules = Rules("classic");
    int gains = 0;
    for (int seed = 1; seed <= 20; ++seed) {
        CHECK(PlayLevel(*NewLevel(rules, seed, false), *FindPlayStyle("idle")) <= 200);
        // Each style gets a new level of the same seed, because playing changes the level. The
        // comparison adds 1 for a profit above 3000, and three of the 20 seeds may miss it.
        gains += PlayLevel(*NewLevel(rules, seed, false), *FindPlayStyle("sound")) > 3000;
    }
    CHECK(gains >= 17);
}
