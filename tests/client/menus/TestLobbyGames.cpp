#include "client/menus/hub/LobbyGames.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

using Priority = LobbyNote::Priority;
constexpr int64_t Day = 24 * 3600 * DateTime::TicksPerSecond;
constexpr DateTime Today = DateTime::FromUnixSeconds(1'800'000'000);

struct Board {
    Board() {
        Games.UserID = 1;
        Games.UserName = "Ada";
        Games.Now = Today;
        Games.FindFacts = [](const Models::ActiveCampaign& game) {
            if (game.DefinitionName == "unknown") throw std::runtime_error("unknown");
            return LobbyGames::CampaignFacts{8, "desert"};
        };
    }
    void Campaign(int id, int played, bool isOver = false, const char* name = "gushmere") {
        Models::ActiveCampaign game;
        game.ID = id;
        game.DefinitionName = name;
        game.PlayerOccasion = 2;
        game.GameFinished = isOver;
        game.TimeStamp.Bytes = Base::Bytes(8);
        game.PlayerStatuses.resize(2);
        for (int i = 0; i < 2; ++i) {
            Models::PlayerStatus& one = game.PlayerStatuses[static_cast<size_t>(i)];
            one.UserID = one.PlayerID = i + 1;
            one.PlayerOccasion = one.LatestStockOccasion = one.LatestLandOccasion = 2;
            one.LatestLevelPlayedOccasion = played;
        }
        Campaigns.push_back(game);
    }
    void Single(int id, bool hasPlayed, bool isOver, int daysAgo = 0) {
        Models::SingleGameInfo game;
        game.MatchID = id;
        game.PlayedLevel = hasPlayed;
        game.Completed = isOver;
        game.SubmissionThreshold = Today.Ticks - daysAgo * Day;
        game.PlayerResults = {{1, 1, hasPlayed ? 500 : 0, false, "Ada"}};
        Singles.push_back(game);
    }
    void Invite(int id, bool accepts, bool otherDeclines) {
        Invites.Lobbies.push_back(
            {{{"ADA", accepts, false}, {"Bob", !otherDeclines, otherDeclines}}, id, "Bob", {}, {}});
    }
    std::vector<Priority> Show() {
        Games.Show(Invites, Campaigns, Singles, Seen);
        std::vector<Priority> shown;
        for (const LobbyNote& note : Games.Notes) shown.push_back(note.Urgency);
        return shown;
    }

    LobbyGames Games;
    Models::RoomInvitesResponse Invites;
    std::vector<Models::ActiveCampaign> Campaigns;
    std::vector<Models::SingleGameInfo> Singles;
    GlobalProgress Seen;
};

}  // namespace

TEST_CASE("Games that wait for the player come first; an unreadable game doesn't affect the others") {
    using enum Priority;
    Board board;
    board.Single(1, true, true);
    board.Seen.MpSingleGameResults[1] = {{1, 0}};
    board.Single(2, true, false);
    board.Single(3, false, false);
    board.Single(4, true, true);  // the player hasn't seen the result yet
    board.Campaign(5, 1);
    board.Campaign(6, 0);
    board.Campaign(7, 0, false, "unknown");
    board.Invite(8, false, false);
    board.Invite(9, true, false);
    board.Invite(10, false, true);
    board.Campaign(11, 1, true);  // the player saw the result long ago
    board.Campaign(12, 1, true);  // the player hasn't seen the result yet
    board.Seen.MpGameResults[11] = {{1, 0}};
    CHECK(board.Show() == std::vector{GameInvite, GameWithAction, GameWithAction, SingleGameWithAction,
                                      SingleGameWithAction, IdleGame, SingleIdleGame, AcceptedInvite,
                                      AbortedPrivateGame, SingleFinishedGame});
    CHECK(board.Games.NumReady == 5);
    CHECK(board.Games.NumWaiting == 4);
    CHECK(board.Games.NumFinished == 4);
    CHECK(board.Games.Notes.back().OwnRank == 1);

    struct {
        LobbyFilter Filter;
        size_t Count;
    } const cases[] = {{{true, false, false}, 6}, {{false, true, false}, 3}, {{false, false, true}, 4}};
    for (const auto& [filter, count] : cases) {
        board.Games.Filter = filter;
        CHECK(board.Show().size() == count);
    }
}

TEST_CASE("Players without any profit don't dig any more") {
    Board board;
    board.Single(3, true, false);
    board.Singles[0].PlayerResults.push_back({2, 2, 0, false, "Bob", true});
    board.Show();
    CHECK(board.Games.NumReady == 0);
    CHECK(board.Games.Notes.at(0).Others.at(0).State == LobbyNote::SeatState::Done);
}

TEST_CASE("Results disappear after a week, and old ones are deleted if there are many") {
    Board board;
    for (const int daysAgo : {6, 7}) {
        board.Single(daysAgo, true, true, daysAgo);
        board.Seen.MpSingleGameResults[daysAgo] = {{1, 0}};
    }
    CHECK(board.Show().size() == 1);
    for (int id = 100; id < 148; ++id) board.Seen.MpSingleGameResults[id];
    RemoveOldResults(board.Seen, board.Singles);
    CHECK(board.Seen.MpSingleGameResults.size() == 50);
    board.Seen.MpSingleGameResults[148];
    RemoveOldResults(board.Seen, board.Singles);
    CHECK(board.Seen.MpSingleGameResults.size() == 2);
}

TEST_CASE("Eliminated players see the progress of the remaining ones") {
    using enum LobbyNote::SeatState;
    Board board;
    board.Campaign(1, 1);
    Models::ActiveCampaign& game = board.Campaigns[0];
    game.Lost = true;
    game.PlayerStatuses[0].KnockoutOccasion = 2;
    Models::PlayerStatus ahead = game.PlayerStatuses[1];
    ahead.UserID = ahead.PlayerID = 3;
    ahead.PlayerOccasion = ahead.LatestStockOccasion = ahead.LatestLandOccasion = 4;
    ahead.LatestLevelPlayedOccasion = 3;
    game.PlayerStatuses.push_back(ahead);
    game.PlayerNames = {"Ada", "Bo", "Cy"};
    CHECK(board.Show() == std::vector{Priority::IdleGame});
    CHECK(board.Games.Notes[0].Others == std::vector<LobbyNote::Seat>{{"Bo", Playing}, {"Cy", Done}});
}

TEST_CASE("An AI in the place of a player who gave up is named in the result, but not before") {
    for (const bool isOver : {false, true}) {
        Board board;
        board.Campaign(1, 1, isOver);
        board.Campaigns[0].PlayerStatuses[1].IsBot = true;
        board.Campaigns[0].PlayerNames = {"Ada", "Bob"};
        board.Campaigns[0].TenantNames = {"Brimley", "Corvel"};
        board.Show();
        const LobbyNote::Seat& seat = board.Games.Notes.at(0).Others.at(0);
        CHECK(seat.Name == "Corvel");
        CHECK(seat.LeftBy == (isOver ? "" : "Bob"));
    }
}

TEST_CASE("A player who has finished a year isn't called, even if the server doesn't know it yet") {
    Board board;
    board.Campaign(7, 0);
    CHECK(board.Show() == std::vector{Priority::GameWithAction});
    board.Games.UnsentYears = {{7, 500}};
    CHECK(board.Show() == std::vector{Priority::IdleGame});
    CHECK(board.Games.Notes[0].IsNotSentYet);
    CHECK(board.Games.NumReady == 0);
}
