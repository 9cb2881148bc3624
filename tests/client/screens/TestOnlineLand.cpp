#include "client/screens/land/LandAuction.hpp"
#include "client/screens/land/LandOffers.hpp"
#include "engine/net/Http.hpp"
#include "tests/client/OnlineGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A sealed list is sorted by offer, and is limited to the player's money") {
    std::vector<Campaign::Estate> land(4);
    for (int i = 0; i < 4; ++i) land[static_cast<size_t>(i)].ID = i;
    LandOffers offers(Campaign::LandAuctionConfig::Classic(), 3, 4000);
    const auto list = [&] {
        std::string lines;
        for (const auto& bid : offers.GetBids()) {
            lines += std::to_string(bid.Priority) + ":" + std::to_string(bid.EstateID) + "=" +
                     std::to_string(bid.MaxBid) + " ";
        }
        return lines;
    };
    CHECK(offers.Add(land[0]));
    CHECK(offers.Add(land[1]));
    CHECK_FALSE(offers.Add(land[1]));
    CHECK_FALSE(offers.IsComplete());
    CHECK(offers.Add(land[2]));
    CHECK(offers.IsComplete());
    CHECK_FALSE(offers.Add(land[3]));
    offers.Raise(2);
    CHECK(list() == "1:2=3000 2:0=2000 3:1=2000 ");
    offers.Raise(0);
    CHECK_FALSE(offers.CanRaise(0));
    offers.Raise(0);
    offers.Lower(2);
    CHECK(list() == "1:2=4000 2:0=2000 3:1=2000 ");
    offers.Remove(0);
    CHECK(offers.Add(land[3]));
    CHECK(list() == "1:0=2000 2:1=2000 3:3=2000 ");
    LandOffers poor(Campaign::LandAuctionConfig::Classic(), 1, -500);
    CHECK(poor.Add(land[0]));
    CHECK_FALSE(poor.CanRaise(0));
}

TEST_CASE("The highest sealed offer is paid; a refused one isn't changed") {
    OnlineGame game(9);
    std::vector<Campaign::DesiredBid> sent;
    bool isRefused = true;
    game.Campaign.Online.OfferOnEstates = [&](int, const Multiplayer::Models::LandAuctionBid& bid) {
        sent = bid.EstateBids;
        return isRefused ? Engine::Promise<>::Rejected(Engine::HttpError("no answer", {}))
                         : Engine::Promise<>::Resolved();
    };
    game.OpenTown();
    auto& auction = dynamic_cast<LandAuction&>(game.Street().OpenScreen("screens/land_auction_online"));
    game.Hand.Wait(2);
    game.Hand.Click("scroll/startButton");
    game.Hand.Wait(2);
    CHECK_THROWS(game.Hand.Click("increaseButton"));
    int chosen = 0;
    for (const auto& marker : auction.map->GetEstates()) {
        if (!marker->openSpot->GetNode().IsActiveInScene() || chosen == 4) continue;
        game.Hand.Click(marker->GetNode().GetPixelPosition());
        game.Hand.Step(2);
        ++chosen;
    }
    game.Hand.Click("increaseButton");
    for (const bool refuses : {true, false}) {
        isRefused = refuses;
        game.Hand.Click("confirmButton");
        game.Hand.Step(2);
        CHECK((game.Street().GetOpenScreen() != nullptr) == refuses);
        CHECK(game.Player().Money() == 34500 - (refuses ? 0 : 3000));
        if (refuses) game.Hand.Click("okButton");
        game.Hand.Step(2);
    }
    REQUIRE(sent.size() == 4);
    CHECK(sent.front().MaxBid == 3000);
    CHECK_FALSE(TownState::Now()->IsDue(Due::Land));
    CHECK(game.GetLines() == "");
}
