#include "tools/gallery/game/menus/MadeUpChallenges.hpp"
#include "tools/gallery/game/menus/OpenMenu.hpp"

using namespace Gushmere::Client;

PICTURES(challenge) {
    auto& server = Gallery::MadeUpServer::Open(stage.App, {});
    Gallery::OpenMenu(stage);
    stage.Save("no_connection");
    const auto save = [&](const char* state, const Gallery::MadeUpChallenge& challenge) {
        challenge.Tell(server);
        Gallery::OpenMenu(stage);
        stage.Save(state);
    };
    save("empty", {.Province = "desert"});
    save("played", {.Count = 1, .OwnRank = 1, .Province = "cliffs"});
    save("weekend", {.Count = 3000, .OwnRank = 1214, .Province = "deepmode", .Hours = 48});
    save("leading", {.Count = 12, .OwnRank = 4});
    stage.Hand.Click("highScoreContainer/0/watchReplayButton");
    stage.Hand.Step(2);
    stage.Save("watch");
    stage.ClosePopups();
}
