#include "client/app/GameUpdateManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "core/records/Json.hpp"
#include "engine/text/Label.hpp"
#include "tests/client/ClientGame.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("An announced update warns players of older versions, and only ends online play") {
    struct {
        const char* Name;
        bool HasUpdate;
        int Seconds, Version;
        bool IsOnline, Warns, Ends;
    } const cases[] = {{"none", false, 0, 9, true, false, false},
                       {"in 40 minutes", true, 2400, 9, true, false, false},
                       {"in 10 minutes", true, 600, 9, true, true, false},
                       {"long past", true, -1000000, 9, true, false, false},
                       {"this version", true, 600, 1, true, false, false},
                       {"now", true, 1, 9, true, true, true},
                       {"now, in a single-player campaign", true, 1, 9, false, false, false}};
    for (const auto& [name, hasUpdate, seconds, version, isOnline, warns, ends] : cases) {
        CAPTURE(name);
        ClientGame game;
        auto& server = Gallery::FakeServer::Open(game.App, {});
        game.App.OpenEmptyScene("town");
        SceneSwitcher::Instance()->HandOver.Kind = {isOnline ? GameType::OnlineCampaign : GameType::Campaign};
        game.Hand.Step(3);
        // Computes the time of the update as late as possible. Otherwise a slow machine would open the town after the
        // update.
        const int64_t time = DateTime::Now().Ticks + seconds * DateTime::TicksPerSecond;
        server["/version/nextUpdate"] = {ToJson(Models::GameUpdate{hasUpdate, time, version})};
        GameUpdateManager::Instance()->StartUpdateChecker();
        game.Hand.Step(8);
        CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size() == (warns ? 1 : 0));
        if (warns) game.Hand.Click("okButton");
        game.Hand.Step(3);
        CHECK(game.App.IsRunning());
        CHECK(static_cast<bool>(game.App.FindScene("main_menu")) == ends);
        CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty());
        // The announced update may not have been installed, so the game forgets the server's version and requests it
        // again before the next online game.
        CHECK((Versions::Instance()->ServerGameVersion < 1) == (seconds == 1));
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("An update of a server that the player has left has no effect, and a level isn't interrupted early") {
    ClientGame game;
    GameUpdateManager& updates = *GameUpdateManager::Instance();
    const int64_t time = DateTime::Now().Ticks + 1200 * DateTime::TicksPerSecond;
    Gallery::FakeServer::Open(game.App, {{"/version/nextUpdate", {ToJson(Models::GameUpdate{true, time, 9})}}},
                              "https://games.example.org");
    game.App.OpenEmptyScene("level");
    const auto popups = [&] { return game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size(); };
    updates.StartUpdateChecker();
    game.Hand.Step(5);
    CHECK(popups() == 0);
    game.App.FindScene("level")->Close();
    game.Hand.Step(2);
    CHECK(popups() == 1);
    MultiplayerManager::Instance()->SetBaseURL(InternalServerAddress);
    updates.StartUpdateChecker();
    game.Hand.Step(5);
    CHECK(updates.SecondsTillUpdate() > 1'000'000);
}
