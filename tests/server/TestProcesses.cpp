#include <doctest/doctest.h>

#include "tests/server/CampaignPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

TEST_CASE("games move between servers of one database, and only one of them plays each") {
    TestServer first([](Server::Settings& settings) { settings.Alone = true; });
    TestServer second(first);
    CampaignPlayer ada(first.Join("Ada"));
    const std::string game = ada.Game[0].second;
    const int id = std::stoi(game);
    REQUIRE(ada.Act());
    const auto findServer = [&] { return ada.Player.Ask(Endpoints::GetGameServer, {{"gameid", game}}).ServerAddress; };
    const auto at = [&](const TestServer& server) {
        CampaignPlayer moved = ada;
        moved.Player.Address = server.Address;
        return moved;
    };
    CHECK(at(second).Player.Refusal(Endpoints::GetCampaignStatus, ada.Game) == "491");
    CHECK(at(second).Player.Ask(Endpoints::GetActiveCampaigns).at(0).CampaignServerUrl == first.Address);
    first.DoChores();
    second.DoChores();
    CHECK(findServer() == first.Address);

    first.Pass(11s);  // the first one shows no sign of life
    second.DoChores();
    CHECK(findServer() == second.Address);
    const std::string before = ReadCampaign(second, id).ToStoredText();
    for (const std::string& answer : {ada.Player.Refusal(Endpoints::LoanMoney, ada.With("units", 1)),
                                      ada.Player.Refusal(Endpoints::LeaveGame, ada.Game),
                                      ada.Player.Refusal(Endpoints::GetOccasionData, ada.Game)}) {
        CHECK(answer == "491");
    }
    CHECK(ReadCampaign(second, id).ToStoredText() == before);
    CHECK(at(second).Act());

    // By request, too.
    second.OpenStore().Do("UPDATE games SET Owner = ? WHERE ID = ?", first.Address, id);
    CHECK(ada.Act());
    CHECK(at(second).Player.Refusal(Endpoints::GetOccasionData, ada.Game) == "491");
    CheckBooks(ReadCampaign(first, id));
}
