#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "tests/client/ServedGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Plays a game of its own until it has moved as often as told.
class MovingServer : public Engine::HttpTransport {
public:
    MovingServer(int moves, std::vector<std::string>& asked) : moves(moves), asked(asked) {}
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        asked.push_back(call->Request.Url.substr(std::string(Server::InsideAddress).size()));
        if (asked.back().starts_with("/serverselector")) {
            return call->Answer({200, {}, R"({"ServerAddress":"local://server"})"});
        }
        call->Answer({moves-- > 0 ? 491 : 200, {}, ""});
    }

private:
    int moves;
    std::vector<std::string>& asked;
};

}  // namespace

TEST_CASE("The player of an online campaign asks and decides by his server") {
    ServedGame game;
    const auto take = [&](const auto& promise) {
        REQUIRE(game.Answers(promise));
        return promise.Take();
    };
    take(game.Server.LogIn());
    const auto room = take(game.Server.Ask(Endpoints::FindRoom));
    CampaignManager::Instance()->MultiplayerGameID = room.GameID;
    game.Server.CampaignServerUrl = room.ServerAdress;
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();

    CHECK(take(online.GetCampaignStatus()).PlayerStatuses.size() == 4);
    REQUIRE(online.CurrentPlayerStatus() != nullptr);
    const int money = take(online.GetOccasionData()).PlayerMoney;
    CHECK(online.LastOccasionData->PlayerInfo.at(0).UserID == game.Server.Session.UserID);
    CHECK(take(online.GetCurrentEstateLevelConfig()).OilSupply > 0);
    take(online.LoanMoney(2));
    take(online.PaybackLoan(1));
    take(online.BuyUpgrade("wagon_2"));
    const auto after = take(online.GetOccasionData());
    CHECK(after.PlayerLoanUnits == 1);
    CHECK(after.PlayerMoney == money + 1000 - 3000);
    CHECK(after.PlayerOwnedUpgrades == std::vector<std::string>{"wagon_2"});
    const auto early = online.OfferOnEstates({});
    REQUIRE(game.Answers(early));
    CHECK_THROWS(early.Take());
}

TEST_CASE("A game that moves to another server is followed five times") {
    for (const int moves : {5, 6}) {
        CAPTURE(moves);
        ClientGame game;
        std::vector<std::string> asked;
        game.App.Http.SetTransport(Server::InsideAddress, std::make_unique<MovingServer>(moves, asked));
        MultiplayerManager::Instance()->CampaignServerUrl = Server::InsideAddress;
        CampaignManager::Instance()->MultiplayerGameID = 17;
        MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        int failures = 0;
        const auto counting = online.RequestFailed.Subscribe([&](auto&, auto&) { ++failures; });
        const auto loan = online.LoanMoney(2);
        for (int i = 0; i < 60 * 20 && !loan.IsSettled(); ++i) game.Hand.Step();
        REQUIRE(loan.IsSettled());
        CHECK(std::ranges::count(asked, "/campaign/17/2/loanmoney") == 6);
        CHECK(std::ranges::count(asked, "/serverselector/gameserver?gameid=17") == 5);
        CHECK(failures == (moves == 6));
        if (moves == 6) CHECK_THROWS(loan.Take());
    }
}
