#include "client/online/Cosmetics.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "tools/gallery/game/menus/FakeChallenges.hpp"
#include "tools/gallery/game/menus/OpenMenu.hpp"

using namespace Gushmere::Client;

PICTURES(challenge) {
    auto& server = Gallery::FakeServer::Open(stage.App, {});
    Gallery::OpenMenu(stage);
    stage.Save("no_connection");
    const auto save = [&](const char* state, const Gallery::FakeChallenge& challenge) {
        challenge.Tell(server);
        Gallery::OpenMenu(stage);
        stage.Save(state);
    };
    server["/challenge/current"].IsLate = true;
    Gallery::OpenMenu(stage);
    stage.Save("loading");
    save("empty", {.Province = "desert"});
    save("played", {.Count = 1, .OwnRank = 1, .Province = "cliffs"});
    save("weekend", {.Count = 3000, .OwnRank = 1214, .Province = "deepmode", .Hours = 48});
    save("leading", {.Count = 12, .OwnRank = 4});
    stage.Hand.Click("highScoreContainer/0/watchReplayButton");
    stage.Hand.Step(2);
    stage.Save("watch");
    stage.ClosePopups();
    server["/challenge"] = {"challenge_already_played", 400};
    Gushmere::Client::ChallengeSubmission second;
    second.ChallengeID = 7;
    second.ReplayVersion = Gushmere::Level::LATEST_REPLAY_VERSION;
    SavefileHelper::Instance()->SaveChallengeSubmission(second);
    save("second_try", {.Count = 12, .OwnRank = 4});
    stage.ClosePopups();
}

PICTURES(leaderboard) {
    auto& server = Gallery::FakeServer::Open(stage.App, {});
    auto& looks = *CosmeticsManager::Instance();
    for (int user = 1; user < 1300; ++user) looks.SetCosmeticIds(user, {(user * 5 + 4) % 12, 12 + user * 3 % 8});
    const auto open = [&](const Gallery::FakeChallenge& challenge) {
        challenge.Tell(server);
        Gallery::OpenMenu(stage);
        stage.Hand.Click("leaderboardButton");
        stage.Hand.Wait(0.6f);
    };
    Gallery::FakeChallenge{}.Tell(server);
    server["/challenge/?"].IsLate = true;
    Gallery::OpenMenu(stage);
    stage.Hand.Click("leaderboardButton");
    stage.Hand.Wait(0.6f);
    stage.Save("loading");
    open({.Province = "desert"});
    stage.Save("empty");
    open({.Count = 1, .OwnRank = 1, .Province = "cliffs"});
    stage.Save("one");
    open({.Count = 104213, .OwnRank = 1214, .Province = "deepmode", .Hours = 48});
    stage.Save("thousands");
    stage.Hand.Click("myScoreTab");
    stage.Hand.Wait(0.6f);
    stage.Save("own");
    MultiplayerManager::Instance()->Session.IsAdmin = MultiplayerManager::Instance()->AdminModeActive = true;
    open({.Count = 12});
    stage.Hand.Click("showBanButtons");
    stage.Hand.Click("leftButtonChallenge");  // the switch takes effect with the next request
    stage.Hand.Wait(0.6f);
    stage.Hand.Click("rightButtonChallenge");
    stage.Hand.Wait(0.6f);
    stage.Save("administrator");
    stage.Hand.Click("entryContainer/2/banButton");
    stage.Hand.Step(2);
    stage.Save("ban");
    stage.ClosePopups();
    server["/friends"] = {"[]"};
    server["/users/4"] = {R"({"SteamID":0,"FriendCode":"M3N4B5V6","DisplayName":"Bo","Blocked":false})"};
    server["/users/4/stats"] = {
        R"({"UserID":4,"DisplayName":"Bo","Stats":[{"Label":"single_games_won","Value":4},{"Label":"single_games_played","Value":9}]})"};
    server["/users/4/topchallenges"] = {
        R"({"UserID":4,"RankedChallengeScores":[{"ChallengeID":6,"Province":"island","StartDate":639079200000000000,"EndDate":639080064000000000,"Depth":0,"Money":31755,"Position":2}]})"};
    stage.Hand.Click("entryContainer/2/profile");
    stage.Hand.Wait(0.6f);
    stage.Save("profile");
    MultiplayerManager::Instance()->Session.IsAdmin = false;
}
