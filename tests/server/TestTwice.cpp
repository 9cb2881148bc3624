#include <thread>

#include "core/multiplayer/RequestNumber.hpp"
#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;

TEST_CASE("a repeated request takes effect once and gets the same answer") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    const CampaignPlayer ada(server.Join("Ada")), bob(server.Join("Bob"));
    const auto borrow = [&](const CampaignPlayer& who, const std::string& number) {
        const std::string address =
            server.Address + Multiplayer::EndpointAddress(Endpoints::LoanMoney.Path, who.With("units", 1));
        return AskWeb("POST", address, who.Player.Token, "", {std::string(Multiplayer::RequestNumber) + ": " + number})
            .Status;
    };
    const auto countLoans = [](const CampaignPlayer& who) {
        return who.Player.Ask(Endpoints::GetOccasionData, who.Game).PlayerLoanUnits;
    };
    for (int sent = 0; sent < 3; ++sent) CHECK(borrow(ada, "desk-1") == 200);
    CHECK(countLoans(ada) == 1);
    CHECK(borrow(bob, "desk-1") == 200);  // counts as a new request, because it comes from another player
    CHECK(countLoans(bob) == 1);
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i) {
        threads.emplace_back([&, i] { CHECK(borrow(ada, i % 2 ? "desk-2" : "bag-3") == 200); });
    }
    for (std::thread& thread : threads) thread.join();
    CHECK(countLoans(ada) == 3);

    // A different request is processed even if it has the same number as an earlier one.
    const std::string address =
        server.Address + Multiplayer::EndpointAddress(Endpoints::PaybackLoan.Path, ada.With("units", 1));
    AskWeb("POST", address, ada.Player.Token, "", {std::string(Multiplayer::RequestNumber) + ": desk-2"});
    CHECK(countLoans(ada) == 2);

    const std::string leave = server.Address + Multiplayer::EndpointAddress(Endpoints::LeaveGame.Path, ada.Game);
    const auto say = [&] {
        return AskWeb("POST", leave, ada.Player.Token, "", {std::string(Multiplayer::RequestNumber) + ": desk-3"}).Body;
    };
    const std::string first = say();
    CHECK_FALSE(first.empty());
    CHECK(say() == first);

    for (int i = 0; i < 100; ++i) borrow(bob, "desk-" + std::to_string(i));
    CHECK(server.OpenStore().Number("SELECT COUNT(*) FROM answers WHERE UserID = ?", bob.Player.ID) < 50);

    const auto withoutNumber =
        AskWeb("POST", leave, ada.Player.Token, "", {std::string(Multiplayer::RequestNumber) + ";"});
    CHECK(withoutNumber.Status == 400);
}
