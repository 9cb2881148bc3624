#include <set>

#include "tests/Test.hpp"
#include "tests/server/TestServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

namespace {

Multiplayer::Parameters Of(int match) { return {{"match", std::to_string(match)}}; }

}  // namespace

TEST_CASE("two players play the same level; each sees the other's result after finishing") {
    TestServer server;
    const Player ada = server.Join("Ada"), bo = server.Join("Bo B"), stranger = server.Join("Cyd");
    const auto level = ada.Ask(Endpoints::FindSingleGame);
    CHECK(ada.Ask(Endpoints::FindSingleGame).MatchID == level.MatchID);  // a repeated request returns the same match
    REQUIRE(bo.Ask(Endpoints::FindSingleGame).MatchID == level.MatchID);
    const auto match = Of(level.MatchID);
    CHECK(stranger.Refusal(Endpoints::GetSingleGameInfo, match) == "404");

    CHECK(PlayMatch(server, level, "idle").Score == 0);  // a land without any action earns nothing
    const auto played = PlayMatch(server, level);
    auto boasting = played;
    boasting.Score += 1000000;
    CHECK(ada.Refusal(Endpoints::SubmitSingleGame, match, boasting) == "200");
    CHECK(ada.Refusal(Endpoints::SubmitSingleGame, match, played) == "200");  // a repeated request changes nothing
    const auto second = PlayMatch(server, level, "lean");
    CHECK(ada.Refusal(Endpoints::SubmitSingleGame, match, second) == "400 singlegame_already_played");
    CHECK(stranger.Refusal(Endpoints::SubmitSingleGame, match, second) == "404");

    auto result = ada.Ask(Endpoints::GetMatchResult, match);
    REQUIRE(result.PlayerResults.size() == 1);
    CHECK(result.PlayerResults[0].Score == played.Score);  // calculated by the server, which replays the level
    const Multiplayer::Parameters adasLevel{{"match", std::to_string(level.MatchID)},
                                            {"playerid", std::to_string(result.PlayerResults[0].PlayerID)}};
    const auto bosGame = bo.Ask(Endpoints::GetActiveSingleGames).at(0);
    // Scores are hidden until the player has finished the level. Otherwise the player would know which score they have
    // to beat.
    for (const auto& seat : bosGame.PlayerResults) CHECK(seat.Score == 0);
    CHECK(bo.Ask(Endpoints::GetMatchResult, match).PlayerResults.empty());
    CHECK(bo.Refusal(Endpoints::GetSingleGameReplay, adasLevel) == "404");
    bo.Ask(Endpoints::SubmitSingleGame, match, second);
    CHECK(bo.Ask(Endpoints::GetMatchResult, match).PlayerResults.size() == 2);
    // Other players can't get a recording while the match is open. Otherwise somebody could submit it from another
    // account.
    CHECK(bo.Refusal(Endpoints::GetSingleGameReplay, adasLevel) == "400 singlegame_still_played");
    CHECK(ada.Refusal(Endpoints::GetSingleGameReplay, adasLevel) == "200");

    const auto listed = [&] { return ada.Ask(Endpoints::GetActiveSingleGames).at(0); };
    CHECK(listed().PlayedLevel);
    CHECK_FALSE(listed().Completed);  // the match is still open for other players
    server.Pass(24h);
    server.RunBackgroundTasks();
    CHECK(listed().Completed);  // the match is over, so nobody can join any more
    const auto countStats = [&](const Player& player) {
        return ada.Ask(Endpoints::GetUserStats, {{"id", std::to_string(player.ID)}}).Stats.size();
    };
    CHECK(countStats(ada) == (played.Score >= second.Score ? 2 : 1));  // one result for playing, and one for winning
    CHECK(countStats(bo) == (second.Score >= played.Score ? 2 : 1));
    CHECK(server.Join("Bo B").Ask(Endpoints::GetSingleGameReplay, adasLevel).ReplayCommandsBase64 ==
          played.ReplayCommandsBase64);
}

TEST_CASE("invalid levels are refused") {
    TestServer server;
    const Player ada = server.Join("Ada");
    const auto level = ada.Ask(Endpoints::FindSingleGame);
    auto played = PlayMatch(server, level);
    const std::string commands = played.ReplayCommandsBase64;
    const auto submit = [&] { return ada.Refusal(Endpoints::SubmitSingleGame, Of(level.MatchID), played); };
    played.ReplayCommandsBase64 = "no list";
    CHECK(submit() == "400 level_not_accepted");
    played.ReplayCommandsBase64 = commands;
    played.ReplayVersion = 3;  // the recording claims to follow older rules
    CHECK(submit() == "400 level_not_accepted");
    played.ReplayVersion = level.ReplayVersion;
    server.Pass(48h + 1s);
    CHECK(submit() == "400 singlegame_time_is_up");
}

TEST_CASE("a single player competes with three AIs, which play simply in the first five games") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    const Player ada = server.Join("Ada");
    size_t most = 0;  // the largest number of different scores for the same land
    constexpr int Games = 8, FirstGames = 5;
    int carelessAIs = 0;
    for (int i = 0; i < Games; ++i) {
        const auto level = ada.Ask(Endpoints::FindSingleGame);
        ada.Ask(Endpoints::SubmitSingleGame, Of(level.MatchID), PlayMatch(server, level));
        server.RunBackgroundTasks();
        const auto result = ada.Ask(Endpoints::GetMatchResult, Of(level.MatchID));
        REQUIRE(result.PlayerResults.size() == 4);
        std::set<int> scores;
        for (const auto& one : result.PlayerResults) scores.insert(one.Score);
        most = std::max(most, scores.size());
        carelessAIs += static_cast<int>(scores.contains(PlayMatch(server, level, "careless").Score));
        if (i < FirstGames) CHECK(carelessAIs == i + 1);
        CHECK(ada.Ask(Endpoints::GetActiveSingleGames).at(0).Completed);
    }
    CHECK(most > 1);
    CHECK(carelessAIs < Games);
}

TEST_CASE("AIs take free seats in a level; a player who has left doesn't get the seat back") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    const auto level = ada.Ask(Endpoints::FindSingleGame);
    CHECK(bob.Ask(Endpoints::FindSingleGame).MatchID == level.MatchID);
    CHECK(bob.Refusal(Endpoints::LeaveSingleGame, Of(level.MatchID)) == "200");
    CHECK(bob.Refusal(Endpoints::LeaveSingleGame, Of(level.MatchID)) == "200");  // a repeated request changes nothing
    CHECK(bob.Ask(Endpoints::FindSingleGame).MatchID != level.MatchID);

    ada.Ask(Endpoints::SubmitSingleGame, Of(level.MatchID), PlayMatch(server, level));
    server.Pass(9min);
    server.RunBackgroundTasks();
    CHECK(ada.Ask(Endpoints::GetMatchResult, Of(level.MatchID)).PlayerResults.size() == 1);
    server.Pass(1min);
    server.RunBackgroundTasks();
    const auto result = ada.Ask(Endpoints::GetMatchResult, Of(level.MatchID));
    CHECK(ada.Ask(Endpoints::GetActiveSingleGames).at(0).Completed);
    std::set<std::string> names;
    for (const auto& one : result.PlayerResults) names.insert(one.UserName);
    CHECK(names == std::set<std::string>{"Ada", "ricardo", "daisy", "blanche"});
}
