#include <chrono>

#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/OnlineGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

Recaps MakeRecaps() {
    using Multiplayer::Models::PlayerRecap;
    Recaps recaps(2);
    recaps[0] = {.Occasion = 2, .Stocks = 6, .StockAuctionWinner = 4};
    recaps[1] = {.Occasion = 1, .Stocks = 5, .StockAuctionWinner = 3};
    for (auto& recap : recaps) {
        recap.PlayerRecaps = {PlayerRecap{.PlayerID = 4, .BoughtEstateIndex = -1, .Profit = 40 * recap.Occasion},
                              PlayerRecap{.PlayerID = 3, .BoughtEstateIndex = -1, .Profit = 30 * recap.Occasion}};
        recap.PlayerRecaps[0].StockBid = recap.PlayerRecaps[1].StockBid = 700;
    }
    return recaps;
}

const Seats TwoSeats{{.UserID = 7, .PlayerID = 3}, {.UserID = 8, .PlayerID = 4}};

}  // namespace

TEST_CASE("Lines match their players and years, in any order of the server's data") {
    const Recaps recaps = MakeRecaps();
    CHECK(GetProfits(recaps, TwoSeats, 16) == Lines{{30, 60}, {40, 80}});
    CHECK(GetProfits(recaps, TwoSeats, 1) == Lines{{30}, {40}});  // the end game doesn't count as a year
    // The players' bids are equal, so the overview must show the winner that the server has chosen.
    CHECK(GetStocksHeld(GetStockSales(recaps, 16), TwoSeats) == Lines{{5, 5}, {0, 6}});
}

TEST_CASE("Lands are listed by price; years without bids and unknown lands are ignored") {
    Recaps recaps = MakeRecaps();
    CHECK(GetLandBids(recaps, {}).empty());
    auto& players = recaps[0].PlayerRecaps;
    players[0].LandAuctionOffers.emplace_back();
    players[0].BoughtEstateIndex = 9;
    players[0].WinningLandAuctionBid = 3000;
    players[1].BoughtEstateIndex = 5000;
    players[1].WinningLandAuctionBid = 2000;
    const std::vector<Multiplayer::Models::AuctionedEstate> estates{{.EstateIndex = 9, .OilSupply = 41999}};
    const auto years = GetLandBids(recaps, estates);
    REQUIRE(years.size() == 1);
    CHECK(years[0].Occasion == 2);
    REQUIRE(years[0].Bids.size() == 2);
    CHECK(years[0].Bids[0].PlayerID == 3);
    CHECK(years[0].Bids[0].OilSupply == 0);
    CHECK(years[0].Bids[1].OilSupply == 41);
}

TEST_CASE("Charts have short labels, and their bars fit") {
    std::string words;
    for (const int value : GetScale(25000, 5)) words += FormatShortMoney(value) + " ";
    CHECK(words == "¥25k ¥18k ¥12k ¥6'200 ¥0 ");
    for (const int bid : {0, 1, 99, 12345, 999999}) {
        CAPTURE(bid);
        CHECK(CountNotes(bid, GetNoteValue(bid, 11)) >= 1);
        CHECK(CountNotes(bid, GetNoteValue(bid, 11)) <= 11);
    }
    CHECK(SpreadApart({0, 0, 100}, 10, 0, 100) == std::vector<float>{0, 10, 100});
    CHECK(SpreadApart({100, 100, 95}, 10, 0, 100) == std::vector<float>{90, 100, 80});
}

TEST_CASE("The statistics of a complete campaign open quickly, and every page works") {
    OnlineGame game(21);
    game.OpenTown();
    const auto start = std::chrono::steady_clock::now();
    game.Street().OpenScreen("mpcampaign/overview");
    game.Hand.Step(1);
    const auto passed = std::chrono::steady_clock::now() - start;
    MESSAGE("ms: ", std::chrono::duration<double, std::milli>(passed).count());
    for (const auto& [tab, shown] : {std::pair{"profitsTab", "profitsChart"},
                                     {"stocksTab", "barChartRoot"},
                                     {"upgradesTab", "upgradeYears"},
                                     {"landTab", "landYears"}}) {
        game.Hand.Click(tab);
        game.Hand.Step(2);
        CHECK(game.IsShown(shown));
    }
    game.Hand.Click("closeButton");
    game.Hand.Step(2);
    CHECK_FALSE(game.Street().GetOpenScreen());
    CHECK(game.GetLines() == "");
}

TEST_CASE("The statistics can be designed without an online campaign") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("pages").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    auto& ledger = canvas.AddTemplate<CampaignOverviewMenu>("mpcampaign/overview_sample");
    game.Hand.Step(2);
    CHECK(ledger.sidebarTenants->ChildCount() == 4);
    const auto land = GetLandBids(ledger.Ledger.Years, ledger.Ledger.Estates);
    REQUIRE(land.size() == 12);
    for (const OccasionLandBids& year : land) {
        CHECK(year.Bids.size() == 4);
        CHECK(year.Bids.front().Bid == 2000);
    }
    const Lines held = GetStocksHeld(GetStockSales(ledger.Ledger.Years, 16), ledger.Ledger.Players);
    float all = 0;
    for (const auto& line : held) all += line.back();
    CHECK(all == 100);
    CHECK(game.GetLines() == "");
}
