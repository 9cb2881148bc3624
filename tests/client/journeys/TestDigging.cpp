#include "core/campaign/Campaign.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/level/LevelHash.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/TownGame.hpp"
#include "tests/client/journeys/Cashier.hpp"
#include "tests/client/journeys/Digger.hpp"

namespace {

using namespace Gushmere;

// Creates a land on which drills use water, or a deep level if `isDeep` is true.
std::shared_ptr<Level> MakeGround(const Campaign::CampaignPtr& definition, Life& life, bool isDeep) {
    auto data = Client::CampaignManager::CreateCampaign(definition, life.Any(1000), "");
    data.Occasion = definition->DeepmodeOccassions.at(static_cast<size_t>(life.Any(3)));
    auto& player = data.ActivePlayer();
    player.OwnedUpgrades = {"water_drill_1", "refinery", "pipe_bore"};
    if (isDeep) return data.CreateCampaignDeepModeLevel(player, true, true);
    const auto land = std::ranges::find(data.Estates, data.GetCurrentAreaIndex(), &Campaign::Estate::AreaIndex);
    player.CurrentEstateID = land->ID;
    return data.CreateCampaignLevel(player, true, true);
}

}  // namespace

// The environment variable DIGS=1000 sets the number of lands.
TEST_CASE("Wherever players drill, and until their money runs out, all amounts are accounted for") {
    TownGame game("underground");
    const auto definition = game.Campaigns.FindCampaign("underground");
    Life life(ReadSeed(1, "PERSON"));
    for (unsigned i = ReadNumber("DIGS", 100); i > 0; --i) {
        auto level = MakeGround(definition, life, i % 2 == 0);
        Cashier cashier(life);
        Digger digger(life);
        cashier.Open(level);
        const auto style = PlayStyles().begin() + 1 + life.Any(static_cast<int>(PlayStyles().size()) - 1);
        for (int turn = 0; turn < 60 && !level->Data().Done; ++turn) {
            ScriptedPlayer player(*level, *style);
            const bool hasDug = life.Once(2) && digger.Dig(*level);
            for (int ticks = hasDug ? 0 : life.Any(300); ticks > 0 && !level->Data().Done; --ticks) {
                player.Play();
                level->DoTick();
            }
            cashier.Look();
            if (level->Data().Done || !life.Once(8)) continue;
            level->StoreWagonAssignmentCommands();  // simulates a player who leaves the level and returns
            level = Replay::FromData(std::make_shared<ReplayData>(*level->Replay), level->Data().EstatePrice)
                        ->ResumeInterrupted();
            cashier.Open(level);
        }
        if (!level->Data().Done) continue;
        cashier.ReadReport();
        const auto replay = Replay::FromData(std::make_shared<ReplayData>(*level->Replay), level->Data().EstatePrice);
        replay->DoTicksUntilLevelDone();
        if (const auto difference = FirstDifference(replay->Level().Data(), level->Data()); !difference.empty())
            life.Fault("the level's recording gives a different result when it is replayed", difference);
    }
    for (const auto& [what, more] : life.Faults) FAIL_CHECK(what << "\n" << more);
}
