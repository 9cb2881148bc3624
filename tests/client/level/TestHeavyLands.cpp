#include <algorithm>
#include <utility>

#include "tests/Processor.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct HeavyLand {
    const char* Name;
    bool IsDeep;
    int HalfWidth, Height, CellSize;
};

struct HeavyGame : LevelGame {
    explicit HeavyGame(const HeavyLand& heavy) {
        LevelConfig& rules = Scenes.HandOver.LevelConfig.emplace(GetUsualRules(heavy.IsDeep));
        rules.LevelHalfWidth = Fix32(heavy.HalfWidth);
        rules.LevelHeight = Fix32(heavy.Height);
        rules.GroundCellSize = Fix32(heavy.CellSize);
        if (heavy.IsDeep) {
            DeepModeLevelGenInput& land = Scenes.HandOver.DeepModeLevelGenInput.emplace();
            land.RockSupplyPerCheckpoint = 20;
            land.WaterSupplyPerCheckpoint = 3000;
            land.Province = "deepmode";
        } else {
            LevelGenInput& land = Scenes.HandOver.LevelGenInput.emplace(SomeLand());
            land.OilSupply = land.GasSupply = land.WaterSupply = 1'000'000;
            land.RockAmount = land.HardRockAmount = land.LavaAmount = 200;
        }
    }
};

}  // namespace

TEST_CASE("The largest lands that a server can send don't hold up the game") {
    for (const HeavyLand& heavy :
         {HeavyLand{"wide", false, 800, 600, 16}, HeavyLand{"fine", false, 400, 300, 4},
          HeavyLand{"shaft", true, 200, 24000, 16}, HeavyLand{"abyss", true, 800, 24000, 23}}) {
        CAPTURE(heavy.Name);
        HeavyGame game(heavy);
        double longest = 0, begun = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        const auto endFrame = [&] {
            const double now = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
            longest = std::max(longest, now - std::exchange(begun, now));
        };
        game.Scenes.LoadLevel();
        endFrame();
        for (int i = 0; i < 20; ++i) {
            if (i == 10) game.TheLevel().CheatShowGround();
            game.Hand.Step();
            endFrame();
        }
        CHECK(game.GetLines() == "");
        CHECK(game.Data().Ground.VSize == Fix32::CeilToInt(Fix32(heavy.Height) / heavy.CellSize));
        CHECK(longest < 1);
    }
}
