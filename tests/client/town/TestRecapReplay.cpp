/*
 * Follows the way from a year's recap to a rival's recorded level, once with a server that answers
 * and once with one that fails. Ending the auctions makes the opened town show the recap, whose
 * replay button sends the request. A good answer is handed over to the SceneSwitcher, while a
 * failed one must leave the recap open.
 */
#include "core/level/BinaryRecords.hpp"
#include "core/records/Json.hpp"
#include "tests/client/OnlineGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A year's recap can play a rival's level; if the request fails, the player stays there") {
    for (const int status : {200, 500}) {
        CAPTURE(status);
        OnlineGame game(4);
        game.Campaign.Online.CampaignServerUrl = InternalServerAddress;
        game.Campaign.EndAuctions();
        game.OpenTown();
        game.Hand.Wait(1);
        game.Hand.Click("skipOverlay");
        game.Hand.Step(2);
        const auto buttons = game.Street().GetOpenScreen()->GetNode().FindAll("replayButton");
        REQUIRE(buttons.size() == 4);
        CHECK_FALSE(buttons[2]->IsActiveInScene());  // hidden, because an AI has no recording

        Multiplayer::Models::EstateReplay replay;
        replay.LevelGenInput.Price = 1700;
        replay.ReplayCommandsBase64 = ToBase64(std::vector<LevelCommand>(1));
        LevelConfig rules = game.Campaign.Data().Campaign->Config;
        // A conspicuous price, by which the check below recognizes that the recording's own rules
        // are handed over.
        rules.RigPrice = Fix32(77);
        replay.LevelGenInput.LevelConfig = ToJson(rules);
        replay.Occasion = 3;
        game.Server["/campaign/12/replay"] = {.Body = ToJson(replay), .Status = status};
        game.Hand.Click(buttons[1]->GetPixelPosition());
        // Steps singly until the request is sent, and gives up after 20 steps if the click had no
        // effect.
        for (int i = 0; i < 20 && !game.Server["/campaign/12/replay"].TimesAsked; ++i) game.Hand.Step();
        game.Hand.Step(1);
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        CHECK(scenes.HasReplay() == (status == 200));
        CHECK(scenes.HandOver.Town.RecapOccasion.Take() == (status == 200 ? std::optional(3) : std::nullopt));
        if (status == 200) CHECK(scenes.HandOver.EstateCost == 1700);
        if (status == 200) CHECK(scenes.HandOver.LevelConfig->RigPrice == Fix32(77));
        if (status == 500) CHECK(game.IsShown("tenantsRoot"));
    }
}
