#include <doctest/doctest.h>

#include "tests/client/journeys/OnlineTourist.hpp"

namespace Gushmere::Client {

TEST_CASE("alone against machines, an online campaign is played to its end, and leads home") {
    OnlineTourist game;
    game.Open();
    const int id = CampaignManager::Instance()->MultiplayerGameID;
    for (int idle = 0; !game.IsIn(SceneSwitcher::MenuSceneName);) {
        idle = game.Act() ? 0 : idle + 1;
        if (idle > 0) {
            game.Hand.Wait(0.2f);
            game.Until([&] { return game.Server.RequestCount == 0; });
        }
        std::string seen;
        if (idle > 200) {
            for (const auto* button : game.GetButtons()) seen += button->GetNode().GetPath() + "\n";
        }
        INFO("levels " << game.Levels << ", last pressed " << game.Last << ", could press:\n" << seen);
        INFO(game.GetLines());
        REQUIRE(game.Lines.empty());
        REQUIRE(idle <= 200);
    }
    CHECK(game.Levels > 9);
    CHECK(game.IsDecided());
    CHECK(game.SawFarewell);
    const auto& ranks = SavefileHelper::Instance()->Progress().MpGameResults[id];
    CHECK(ranks.size() == 4);
}

}  // namespace Gushmere::Client
