#include "client/app/SceneSwitcher.hpp"
#include "client/level/LevelScript.hpp"
#include "client/menus/StartupScreen.hpp"
#include "client/menus/hub/MultiplayerMenu.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/ui/Button.hpp"
#include "tests/client/ServedGame.hpp"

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
    bool Reaches(const char* scene) {
        return Until([&] { return App.FindScene(scene) && App.FindScene(scene)->IsActive(); });
    }
};

}  // namespace

TEST_CASE(
    "Alone and without network, four presses lead from the start button to an online level, and its result hangs in "
    "the lobby") {
    Road game;
    game.Hand.Wait(0.5f);
    game.Hand.Click(Engine::PixelPoint{400, 250});  // skips the names
    game.Press("okButton");                         // for whom the game is, at the very first start
    game.Press("startButton");
    game.Press("online");
    game.Press("confirmButton");
    REQUIRE(game.Reaches("level"));
    CHECK(SceneSwitcher::Instance()->Kind.IsMpSingleGame());

    game.Hand.Step(5);
    Level& level = *LevelScript::Of(*game.App.FindScene("level")).level;
    level.BuyRig(Fix32(0));
    level.EndNow();
    while (!level.Data().Done) level.DoTick();
    REQUIRE(game.Reaches("report/excerpt"));
    game.Press("leaveButton");
    REQUIRE(game.Reaches("main_menu"));
    LobbyMenu& lobby = game.Hand.Find("lobbyMenu").Require<LobbyMenu>();
    CAPTURE(game.GetLines());
    REQUIRE(game.Until([&] { return !lobby.GetGames().Notes.empty() && lobby.GetGames().Notes[0].IsFinished(); }));
    CHECK(lobby.GetGames().NumReady == 1);
    game.Press("notes/0/paper");
    game.Press("matchResult/window/body/rows/0/watch");
    REQUIRE(game.Reaches("level"));
    game.Hand.Step(5);
    CHECK(LevelScript::Of(*game.App.FindScene("level")).IsReplay());
    SceneSwitcher::Instance()->HandleReplayReturn();
    REQUIRE(game.Reaches("main_menu"));
    game.Press("matchResult/window/close");
    const auto games = [&]() -> const LobbyGames& {
        return game.Hand.Find("lobbyMenu").Require<LobbyMenu>().GetGames();
    };
    REQUIRE(game.Until([&] { return games().NumReady == 0; }));
    CHECK(games().Notes[0].OwnRank > 0);
    game.Press("exitButton");
    CHECK(game.CanPress("campaign"));
    CHECK(game.GetLines() == "");
}
