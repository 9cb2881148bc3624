#include "client/app/OnlineOptions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/level/LevelScript.hpp"
#include "client/menus/StartupScreen.hpp"
#include "client/menus/hub/MultiplayerMenu.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/TextField.hpp"
#include "tests/client/ServedGame.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Road : ServedGame {
    Road() { App.OpenScene(SceneNames::StartupSceneName); }
    bool CanPress(const char* id) {
        return Until([&] {
            try {
                return Hand.Find(id).IsActiveInScene();
            } catch (const std::exception&) {
                return false;
            }
        });
    }
    void Press(const char* id) {
        CAPTURE(id);
        CAPTURE(GetLines());
        REQUIRE(CanPress(id));
        Hand.Click(id);
        Hand.Step(2);
    }
    // Opens an online level by the usual way through the start screen and the menus.
    void OpenOnlineLevel() {
        Hand.Wait(0.5f);
        Hand.Click(Engine::PixelPoint{400, 250});  // skips the opening titles
        Press("okButton");                         // closes the age notice, which appears at the first start
        Press("startButton");
        Press("online");
        Press("okButton");  // closes the introduction for new players
        for (int page = 1; page < 7; ++page) Press("rightButton");
        Press("confirmButton");
        Press("playLevel");
        REQUIRE(Reaches("level"));
        Hand.Step(5);
    }
    void EndLevel() {
        Level& level = *LevelScript::Of(*App.FindScene("level")).level;
        level.BuyRig(Fix32(0));
        level.EndNow();
        while (!level.Data().Done) level.DoTick();
    }
};

}  // namespace

TEST_CASE("New players read the help, then the board leads to an online level, whose result appears there") {
    Road game;
    game.OpenOnlineLevel();
    CHECK(SceneSwitcher::Instance()->HandOver.Kind.IsMpSingleGame());
    game.EndLevel();
    REQUIRE(game.Reaches("report/excerpt"));
    game.Press("leaveButton");
    REQUIRE(game.Reaches("main_menu"));
    LobbyMenu& lobby = game.Hand.Find("lobbyMenu").Require<LobbyMenu>();
    CAPTURE(game.GetLines());
    REQUIRE(game.Until([&] { return !lobby.GetGames().Notes.empty() && lobby.GetGames().Notes[0].IsFinished(); }));
    CHECK(lobby.GetGames().NumReady == 1);
    game.Press("notes/0/paper");
    game.Press("matchResult/skipOverlay");
    game.Press("matchResult/rows/0/watch");
    REQUIRE(game.Reaches("level"));
    game.Hand.Step(5);
    CHECK(LevelScript::Of(*game.App.FindScene("level")).IsReplay());
    SceneSwitcher::Instance()->HandleReplayReturn();
    REQUIRE(game.Reaches("main_menu"));
    game.Press("matchResult/close");
    const auto games = [&]() -> const LobbyGames& {
        return game.Hand.Find("lobbyMenu").Require<LobbyMenu>().GetGames();
    };
    REQUIRE(game.Until([&] { return games().NumReady == 0; }));
    CHECK(games().Notes[0].OwnRank > 0);
    game.Press("exitButton");
    CHECK(game.CanPress("firstCampaign"));
    CHECK(game.GetLines() == "");
}

TEST_CASE("The return key alone leads from the opening titles to the menu") {
    Road game;
    game.Hand.Wait(0.5f);
    for (const char* next : {"okButton", "startButton"}) {
        game.Hand.Type(Engine::Key::Return);
        REQUIRE(game.CanPress(next));
        game.Hand.Step(2);
    }
    game.Hand.Type(Engine::Key::Return);
    CHECK(game.Reaches("main_menu"));
}

TEST_CASE("Others don't wait for a player who leaves an online game on its opening page") {
    Road game;
    game.OpenOnlineLevel();
    game.Press("LeaveGameButton");
    game.Press("okButton");
    REQUIRE(game.Reaches("main_menu"));
    int waiting = -1;
    game.Server.Ask(Endpoints::GetActiveSingleGames).Then(Engine::NoOwner, [&](const auto& games) {
        waiting = static_cast<int>(games.size());
    });
    REQUIRE(game.Until([&] { return waiting >= 0; }));
    CHECK(waiting == 0);
    CHECK(game.GetLines() == "");
}

TEST_CASE("If the server is unreachable at the end of the year, the result is kept and sent automatically") {
    Road game;
    game.OpenOnlineLevel();
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    const int match = scenes.HandOver.Kind.Match.ID;
    scenes.HandOver.Kind.Match.Server = "local://nowhere";
    scenes.LoadLevel();
    game.Hand.Step(5);
    game.EndLevel();
    REQUIRE(game.Reaches("main_menu"));
    REQUIRE(game.CanPress("noHeaderBodyText"));
    CHECK(game.Hand.Find("noHeaderBodyText").Require<Engine::Label>().Text.find("as soon as the server is back") !=
          std::string::npos);
    REQUIRE(game.CanPress("lobbyMenu"));
    LobbyMenu& lobby = game.Hand.Find("lobbyMenu").Require<LobbyMenu>();
    CHECK(game.Until([&] { return !lobby.GetGames().Notes.empty() && lobby.GetGames().Notes[0].IsFinished(); }));
    CHECK_FALSE(SavefileHelper::Instance()->SingleGameSaveExists(SingleGameSaveType::MultiplayerSingleGame, match));
}

TEST_CASE("The main menu connects to another server, and distinguishes invalid addresses from unsafe ones") {
    Road game;
    game.Hand.Wait(0.5f);
    game.Hand.Click(Engine::PixelPoint{400, 250});
    game.Press("okButton");
    game.Press("serverButton");
    game.Press("closeButton");  // closes the choice of a server without changing it
    game.Press("startButton");
    game.Press("server");
    REQUIRE(game.Reaches(SceneNames::StartupSceneName));
    game.Press("closeButton");
    REQUIRE(game.Reaches("main_menu"));
    game.Press("server");
    REQUIRE(game.Reaches(SceneNames::StartupSceneName));
    for (const auto& [typed, answer] :
         {std::pair("my house", "It looks like 192.168.0.7"), std::pair("", "It looks like"),
          std::pair("http://games.example.org", "start with https")}) {
        CAPTURE(typed);
        REQUIRE(game.CanPress("inputField"));
        game.Hand.Find("inputField").Require<Engine::TextField>().Set(typed);
        game.Press("okButton");
        CHECK(game.Hand.Find("noHeaderBodyText").Require<Engine::Label>().Text.find(answer) != std::string::npos);
    }
    game.Press("cancelButton");  // chooses the internal server
    game.Press("startButton");
    CHECK(game.Reaches("main_menu"));
}

TEST_CASE("A second start passes its options to the running game, which saves and connects to the new server") {
    Road game;
    game.OpenOnlineLevel();
    const int match = SceneSwitcher::Instance()->HandOver.Kind.Match.ID;
    LevelScript::Of(*game.App.FindScene("level")).level->BuyRig(Fix32(0));
    const std::string address = "https://games.example.org";
    game.App.Http.SetTransport(address, std::make_unique<Gallery::FakeServer>(address));
    HandleSecondStart({"--server", address});
    CHECK(game.Reaches(SceneNames::StartupSceneName));
    CHECK(game.Server.BaseURL == address);
    CHECK(SavefileHelper::Instance()->SingleGameSaveExists(SingleGameSaveType::MultiplayerSingleGame, match));
    std::vector<std::string> unsafe{"--server", "http://games.example.org"};
    CHECK_THROWS(ReadOnlineOptions(unsafe));
}
