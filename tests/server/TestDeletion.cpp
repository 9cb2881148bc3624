/*
 * Lets account deletions race with other requests, then checks what the database still holds.
 * Deletions are requested through an endpoint, and the stored data is checked only after
 * RunBackgroundTasks has run. CheckSeats compares counters and user references across the tables.
 * The later tests write to the store directly to reach states that requests alone would hardly
 * produce: a campaign about to be won, and a user number that is used again.
 */
#include <array>
#include <random>
#include <thread>

#include "tests/ReadNumber.hpp"
#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;

namespace {

// Checks that the stored numbers of seats are right, and that each seat belongs to an existing user.
void CheckSeats(const TestServer& server) {
    auto db = server.OpenStore();
    for (const Server::Match& match : db.List<Server::Match>("")) {
        // FreeSeats duplicates what the rows of matchseats say, so a deletion that updates only
        // one of the two shows up here.
        CHECK(
            match.FreeSeats ==
            db.Number("SELECT COUNT(*) FROM matchseats WHERE MatchID = ? AND UserID = -1 AND BotName = ''", match.ID));
    }
    // A UserID of -1 means that there is no user, so it isn't a broken reference. Table names
    // can't be bound as SQL parameters and are therefore joined into the text.
    for (const char* table : {"matchseats", "gameseats", "invitations", "friendships", "answers"}) {
        CAPTURE(table);
        CHECK(db.Number(std::string("SELECT COUNT(*) FROM ") + table +
                        " WHERE UserID <> -1 AND UserID NOT IN (SELECT ID FROM users)") == 0);
    }
    for (const Server::Game& game : db.List<Server::Game>("")) {
        for (const auto& player : ReadCampaign(server, game.ID).CampaignPlayers) {
            CHECK((player.UserID == -1 || db.Find<Server::User>("WHERE ID = ?", player.UserID)));
        }
    }
}

}  // namespace

TEST_CASE("a deleted player's data is removed completely, whatever happens at the same time") {
    TestServer server([](Server::Settings& settings) { settings.InvitationsPerMinute = 10000; });
    std::mt19937 random(ReadSeed(7));
    const Player host = server.Join("Host");
    for (int round = 0; round < 12; ++round) {
        std::vector<Player> guests;
        for (int i = 0; i < 3; ++i) guests.push_back(server.Join("G" + std::to_string(round * 3 + i) + "x"));
        for (const Player& guest : guests) {
            guest.Ask(Endpoints::FindSingleGame);
            guest.Ask(Endpoints::FindRoom);
            host.Ask(Endpoints::MakePrivateSingleGame, {}, {{guest.ID}, 1234567892, "plains", 12000, 800, 2, 0});
        }
        std::vector<std::thread> threads;
        for (const Player& guest : guests) {
            // Must be read before this guest's own threads start, because a deleted guest could no
            // longer ask.
            const std::string lobby = std::to_string(guest.Ask(Endpoints::GetRoomInvites).SingleGameLobbies.at(0).ID);
            // The results of Refusal are ignored, since each request may succeed or fail depending
            // on which comes first. The two deletions also race with each other.
            const std::function<void()> deeds[]{
                [&guest] { guest.Refusal(Endpoints::DeleteUserData); },
                [&guest] { guest.Refusal(Endpoints::DeleteUserData); },
                [&guest, lobby] {
                    guest.Refusal(Endpoints::AcceptSingleGameInvite, {{"lobby", lobby}});
                },
                [&guest] { guest.Refusal(Endpoints::FindRoom); },
                [&guest, &host] {
                    host.Refusal(Endpoints::MakeFriendRequest, {{"friend", std::to_string(guest.ID)}});
                },
                [&guest, &host] {
                    guest.Refusal(Endpoints::MakeFriendRequest, {{"friend", std::to_string(host.ID)}});
                }};
            for (const auto& deed : deeds) {
                // The deed is copied because the array ends with this pass of the outer loop while
                // the thread goes on. The wait of 0 to 19 ms is drawn in the main thread, since
                // the generator must not be used by several threads at once.
                threads.emplace_back([deed, wait = random() % 20] {
                    std::this_thread::sleep_for(std::chrono::milliseconds(wait));
                    deed();
                });
            }
        }
        for (std::thread& thread : threads) thread.join();
        server.RunBackgroundTasks();
        for (const Player& guest : guests) CHECK(guest.Refusal(Endpoints::GetFriends) == "401");
        CheckSeats(server);
        // Keeps the host's private matches from piling up, which could be 3 per round and 36 in
        // all.
        for (const auto& game : host.Ask(Endpoints::GetActiveSingleGames)) {
            host.Ask(Endpoints::LeaveSingleGame, {{"match", std::to_string(game.MatchID)}});
        }
    }
    CHECK(server.Join("New").Refusal(Endpoints::FindSingleGame) == "200");
}

TEST_CASE("a player who has left a finished game stays away, and its results remain if others are deleted") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 0; });
    std::vector<CampaignPlayer> players;
    for (const char* name : {"Ada", "Bob", "Cyd", "Dot"}) players.emplace_back(server.Join(name));
    const CampaignPlayer &ada = players[0], &bob = players[1], &dot = players[3];
    const int game = std::stoi(ada.Game[0].second);
    auto campaign = ReadCampaign(server, game);
    // Stocks are written into the stored record so that the campaign can end without being played.
    campaign.CampaignPlayers[0].Stocks = 51;
    server.OpenStore().Update(Server::GameRecord{game, campaign.ToStoredText()});
    ada.Player.Ask(Endpoints::LoanMoney, ada.With("units", 1));  // any request makes the server update the game
    const auto listResults = [&] {
        std::vector<std::array<int, 4>> results;
        for (const auto& player : ReadCampaign(server, game).CampaignPlayers) {
            // A player who wasn't knocked out has no occasion for it and is listed with 0.
            results.push_back({player.PlayerID, player.Money, player.Occasion, player.KnockoutOccasion.value_or(0)});
        }
        return results;
    };
    const auto before = listResults();
    bob.Player.Ask(Endpoints::LeaveGame, bob.Game);
    // Index 2 is Cyd and 0 is Ada. Afterwards only Dot has neither left nor been deleted, so her
    // deletion below must remove the game.
    for (const size_t gone : {2, 0}) {  // deletes two players, one of whom has won
        players[gone].Player.Ask(Endpoints::DeleteUserData);
        server.RunBackgroundTasks();
        CHECK(bob.Player.Ask(Endpoints::GetActiveCampaigns).empty());
        CHECK(listResults() == before);
    }
    dot.Player.Ask(Endpoints::DeleteUserData);
    server.RunBackgroundTasks();
    CHECK(server.OpenStore().Number("SELECT COUNT(*) FROM games") == 0);
}

TEST_CASE("a token only opens its own account, not a later one with the same number") {
    TestServer server;
    const Player eve = server.Join("Eve");
    eve.Ask(Endpoints::DeleteUserData);
    server.RunBackgroundTasks();
    const Player ada = server.Join("Ada");
    CHECK(ada.ID != eve.ID);
    // Forces the case that numbers are reused, which the server avoided above, by giving Ada the
    // number in Eve's old token.
    server.OpenStore().Do("UPDATE users SET ID = ? WHERE ID = ?", eve.ID, ada.ID);
    CHECK(eve.Refusal(Endpoints::GetCloudSave) == "401");
    CHECK(server.Join("Ada").ID == eve.ID);
    // Shows that the number itself still works with a new token, so the 401 above was due to Eve's
    // old one.
    CHECK(server.Join("Ada").Refusal(Endpoints::GetFriends) == "200");
}
