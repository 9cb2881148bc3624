/*
 * Lets two servers work on one database and one simulated clock, to check that a game has a single
 * owner at any time. A server that doesn't own the game answers 491, and the client then asks
 * GetGameServer for the right address. The first case goes through a takeover step by step; the
 * second moves a game back and forth in a thread while its player keeps making decisions.
 */
#include <algorithm>
#include <atomic>
#include <thread>

#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

TEST_CASE("several servers share a database, and each game is run by only one of them") {
    TestServer first([](Server::Settings& settings) { settings.Alone = true; });
    TestServer second(first);
    CampaignPlayer ada(first.Join("Ada"));
    const std::string game = ada.Game[0].second;
    const int id = std::stoi(game);
    REQUIRE(ada.Act());
    const auto findServer = [&] { return ada.Player.Ask(Endpoints::GetGameServer, {{"gameid", game}}).ServerAddress; };
    // Copies Ada with her token and game and changes only the address, since both servers accept
    // the same token.
    const auto at = [&](const TestServer& server) {
        CampaignPlayer moved = ada;
        moved.Player.Address = server.Address;
        return moved;
    };
    CHECK(at(second).Player.Refusal(Endpoints::GetCampaignStatus, ada.Game) == "491");
    // Any server can list the games; the list names the owner's address.
    CHECK(at(second).Player.Ask(Endpoints::GetActiveCampaigns).at(0).CampaignServerUrl == first.Address);
    first.RunBackgroundTasks();
    second.RunBackgroundTasks();
    CHECK(findServer() == first.Address);

    first.Sleep(11s);  // simulates that the first process doesn't respond for 11 seconds
    // Only the second server runs its chores after the pause, so the silent first one loses the
    // game.
    second.RunBackgroundTasks();
    CHECK(findServer() == second.Address);
    const std::string before = ReadCampaign(second, id).ToStoredText();
    // The former owner must refuse changes as well as plain questions, and the stored game must
    // stay as it was.
    for (const std::string& answer : {ada.Player.Refusal(Endpoints::LoanMoney, ada.With("units", 1)),
                                      ada.Player.Refusal(Endpoints::LeaveGame, ada.Game),
                                      ada.Player.Refusal(Endpoints::GetOccasionData, ada.Game)}) {
        CHECK(answer == "491");
    }
    CHECK(ReadCampaign(second, id).ToStoredText() == before);
    CHECK(at(second).Act());

    // Returns the game to the first process, which then takes it over at the player's next request.
    second.OpenStore().Do("UPDATE games SET Owner = ? WHERE ID = ?", first.Address, id);
    CHECK(ada.Act());
    CHECK(at(second).Player.Refusal(Endpoints::GetOccasionData, ada.Game) == "491");
    CheckBooks(ReadCampaign(first, id));
}

TEST_CASE("a game that moves between servers loses no decision, and applies none twice") {
    TestServer first([](Server::Settings& settings) { settings.Alone = true; });
    TestServer second(first);
    CampaignPlayer ada(first.Join("Ada"));
    std::atomic<bool> ends = false;
    std::thread mover([&] {
        // Begins with the second server, because the first one owns the game at the start.
        for (TestServer* next = &second; !ends; next = next == &second ? &first : &second) {
            first.Sleep(11s);  // after 11 seconds without an answer, another process may take over
            next->RunBackgroundTasks();
            std::this_thread::sleep_for(20ms);
        }
    });
    const auto countLoans = [&] {
        const auto campaign = ReadCampaign(first, std::stoi(ada.Game[0].second));
        const auto& players = campaign.CampaignPlayers;
        const auto own = std::ranges::find(players, ada.Player.ID, &Multiplayer::MpPlayer::UserID);
        return own->GetLoanUnits(own->Occasion);
    };
    int loans = 0, moves = 0;
    for (int i = 0; i < 100; ++i) {
        // Borrowing and repaying alternate, so the right number of units is 0 or 1. A lost or
        // doubled decision shows up at once as a different number.
        const bool borrows = loans == 0;
        const std::string answer =
            ada.Player.Refusal(borrows ? Endpoints::LoanMoney : Endpoints::PaybackLoan, ada.With("units", 1));
        if (answer == "200") {
            loans += borrows ? 1 : -1;
        } else {
            REQUIRE(answer == "491");
            ++moves;
            // After a 491, loans stays as it was, so the next round tries the same decision again
            // at the new owner's address.
            ada.Player.Address =
                ada.Player.Ask(Endpoints::GetGameServer, {{"gameid", ada.Game[0].second}}).ServerAddress;
        }
        REQUIRE(countLoans() == loans);
    }
    ends = true;
    mover.join();
    // Without a single move, the loop would have proven nothing about moving games.
    CHECK(moves > 0);
    CheckBooks(ReadCampaign(first, std::stoi(ada.Game[0].second)));
}
