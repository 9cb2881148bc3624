/*
 * Runs the requests of an online campaign against a server inside the test process. Two transports
 * replace the connection to Server::InsideAddress: BadLine passes calls to a real PromptServer but
 * loses or delays the answers, and MovingServer answers by itself with redirections. Every test
 * sets the game ID and the campaign server's address on the CampaignManager and
 * MultiplayerCampaign singletons before its first campaign request, because those requests are
 * built from them. The results are then read from the promises, from LastOccasionData or from the
 * list of URLs that were asked.
 */
#include <algorithm>
#include <random>
#include <set>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "core/multiplayer/RequestNumber.hpp"
#include "engine/net/Http.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/ServedGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Answers the first requests with status 491, as if the game ran on another server.
class MovingServer : public Engine::HttpTransport {
public:
    MovingServer(int moves, std::vector<std::string>& asked) : moves(moves), asked(asked) {}
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        // Keeps only the path and query, so that the test can compare whole strings. Each URL must
        // begin with the inside address.
        asked.push_back(call->Request.Url.substr(std::string(Server::InsideAddress).size()));
        // A redirected client asks here for the game's new address. The answer leads back to this
        // transport, so the repeated request is counted here too.
        if (asked.back().starts_with("/serverselector")) {
            return call->Answer({200, {}, R"({"ServerAddress":"local://server"})"});
        }
        // Lookups return above and don't use up a move. With moves = 5 the sixth campaign request
        // is the first to get 200; with 6 it still gets 491.
        call->Answer({moves-- > 0 ? 491 : 200, {}, ""});
    }

private:
    int moves;
    std::vector<std::string>& asked;
};

// The internal server behind an unreliable connection: some answers to changes get lost, and the others arrive late and
// out of order.
class BadLine : public Engine::HttpTransport {
public:
    explicit BadLine(const Engine::AppOptions& options) {
        server.SetTransport(Server::InsideAddress, std::make_unique<PromptServer>(options));
    }
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        Engine::HttpRequest request = call->Request;
        // The inner connection must not repeat anything itself, since the test is about the
        // repetitions made by the game's own client.
        request.Retries = 0;
        server.Send(std::move(request))
            .Then(Engine::NoOwner,
                  [this, call](const Engine::HttpResponse& answer) {
                      // Call this exactly once per answer, because it remembers the request's
                      // number.
                      const bool isChange = IsNewChange(call->Request);
                      Changes += isChange;
                      // The third, sixth, ninth change and so on lose their answer, although the
                      // server has already carried them out. The repetition of such a request is
                      // no new change, so its answer isn't lost again.
                      Arrive(call, answer, isChange && Changes % 3 == 0);
                  })
            .Catch(Engine::NoOwner, [this, call](const std::exception& error) {
                // Error statuses also have to reach the client as answers. They don't count as
                // changes and are never lost, only delayed.
                Arrive(call, dynamic_cast<const Engine::HttpError&>(error).Response, false);
            });
    }
    void Step() override {
        server.Step(0);
        std::erase_if(onTheWay, [](Late& late) {
            // An answer with 0 steps left is delivered at once, one with 2 is kept twice and
            // delivered on the third pass.
            if (late.Steps-- > 0) return false;
            late.Call->Answer(late.Answer);
            return true;
        });
    }
    // While false, new answers are passed on immediately, which keeps the login and the search for
    // a room reliable.
    bool IsBad = false;
    int Changes = 0;  // the number of requests that have changed something

private:
    struct Late {
        std::shared_ptr<Engine::HttpCall> Call;
        Engine::HttpResponse Answer;
        unsigned Steps;
    };
    // Returns whether the request is a new change. A repeated request has the same number and doesn't count again.
    bool IsNewChange(const Engine::HttpRequest& request) {
        if (request.Method != "POST") return false;
        const auto number =
            std::ranges::find(request.Headers, Multiplayer::RequestNumber, &Engine::HttpHeaders::value_type::first);
        // A POST without a number counts as new each time. Otherwise insert() reports true only
        // for the first request with that number.
        return number == request.Headers.end() || known.insert(number->second).second;
    }
    void Arrive(const std::shared_ptr<Engine::HttpCall>& call, const Engine::HttpResponse& answer, bool isLost) {
        constexpr unsigned MostSteps = 200;
        if (!IsBad) return call->Answer(answer);
        if (isLost) return call->Answer({.Body = "cut", .Failure = Engine::HttpFailure::Lost});
        // Each answer waits between 0 and 199 steps, independently of the others, so a later
        // answer can overtake an earlier one.
        onTheWay.push_back({call, answer, static_cast<unsigned>(random()) % MostSteps});
    }

    Engine::Http server;
    std::vector<Late> onTheWay;
    std::set<std::string> known;
    std::mt19937 random{ReadSeed(1)};
};

}  // namespace

TEST_CASE("Over a bad connection each request takes effect once, and the client ends in the server's state") {
    ServedGame game;
    auto made = std::make_unique<BadLine>(game.App.Options);
    // Taken before the transport moves into the game, which owns it from then on.
    BadLine& line = *made;
    game.App.Http.SetTransport(Server::InsideAddress, std::move(made));
    REQUIRE(game.Answers(game.Server.LogIn()));
    const auto room = game.Server.Ask(Endpoints::FindRoom);
    REQUIRE(game.Answers(room));
    CampaignManager::Instance()->MultiplayerGameID = room.Take().GameID;
    MultiplayerCampaign::Instance()->CampaignServerUrl = Server::InsideAddress;
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();

    line.IsBad = true;
    // Forgets the changes made while logging in and finding a room, so that it is the third loan
    // whose answer gets lost.
    line.Changes = 0;
    constexpr int Loans = 5;
    const auto look = [&online] { online.GetOccasionData().Catch(Engine::NoOwner, [](const std::exception&) {}); };
    int lost = 0;
    for (int i = 1; i <= Loans; ++i) {
        // These answers show the loans before the next one is taken, and may reach the client
        // after newer data.
        for (int question = 0; question < 10; ++question) look();
        online.LoanMoney(1).Catch(Engine::NoOwner, [&](const std::exception&) { ++lost; });
        // Waits for the server, not the client: the count rises as soon as the loan is made, even
        // if its answer is lost or still on its way.
        REQUIRE(game.Until([&] { return line.Changes == i; }));
        look();  // only this answer contains the new loan; older answers may arrive later
    }
    // Waits until the delayed answers and the repeated requests are finished too.
    REQUIRE(game.Until([&] { return game.Server.RequestCount == 0; }));
    line.IsBad = false;
    // Read before the server is asked for the truth, so that it holds what the client kept from
    // the bad connection.
    const int seen = online.LastOccasionData->PlayerLoanUnits;
    const auto truth = game.Server.Ask(Endpoints::GetOccasionData, {{"game", std::to_string(room.Take().GameID)}});
    REQUIRE(game.Answers(truth));
    CHECK(truth.Take().PlayerLoanUnits == Loans);
    CHECK(seen == Loans);
    CHECK(lost == 0);  // the game must have repeated every request whose answer was lost
}

TEST_CASE("An online campaign's requests go to its own server") {
    ServedGame game;
    const auto take = [&](const auto& promise) {
        // Being answered doesn't mean success: Take() throws if the request was refused, as the
        // early offer below shows.
        REQUIRE(game.Answers(promise));
        return promise.Take();
    };
    take(game.Server.LogIn());
    const auto room = take(game.Server.Ask(Endpoints::FindRoom));
    CampaignManager::Instance()->MultiplayerGameID = room.GameID;
    MultiplayerCampaign::Instance()->CampaignServerUrl = room.ServerAdress;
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
    // Borrowing two units and paying back one leaves 1000 more, and the upgrade costs 3000, so the
    // player ends with 2000 less.
    CHECK(after.PlayerMoney == money + 1000 - 3000);
    CHECK(after.PlayerOwnedUpgrades == std::vector<std::string>{"wagon_2"});
    const auto early = online.OfferOnEstates(9, {});
    REQUIRE(game.Answers(early));
    CHECK_THROWS(early.Take());
}

TEST_CASE("Redirections to other servers are followed up to five times") {
    for (const int moves : {5, 6}) {
        CAPTURE(moves);
        ClientGame game;
        std::vector<std::string> asked;
        game.App.Http.SetTransport(Server::InsideAddress, std::make_unique<MovingServer>(moves, asked));
        MultiplayerCampaign::Instance()->CampaignServerUrl = Server::InsideAddress;
        CampaignManager::Instance()->MultiplayerGameID = 17;
        MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        const auto loan = online.LoanMoney(2);
        // Stops after 1200 steps, so a promise that never settles fails the test instead of
        // hanging it.
        for (int i = 0; i < 60 * 20 && !loan.IsSettled(); ++i) game.Hand.Step();
        REQUIRE(loan.IsSettled());
        // Both cases send the first request and five repetitions, with one lookup before each
        // repetition. The sixth 491 isn't followed by another lookup but ends in an error.
        CHECK(std::ranges::count(asked, "/campaign/17/2/loanmoney") == 6);
        CHECK(std::ranges::count(asked, "/serverselector/gameserver?gameid=17") == 5);
        if (moves == 6) CHECK_THROWS_AS(loan.Take(), CampaignRequestError);
    }
}
