/*
 * Runs several kinds of auctions on small campaigns and checks their prices, their winners and
 * what the winners pay. The helpers create auctions that work directly on the given campaign, so
 * the results are read from its tenants and estates afterwards. Some auctions advance by turns,
 * others by ticks or elapsed time, and the tests drive them by hand. Balances are set before an
 * auction is created, because they decide who can bid and in which order.
 */
#include "core/campaign/LandAuction.hpp"
#include "core/campaign/StockAuction.hpp"
#include "core/campaign/StockAuctionVantrel.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;
namespace Vantrel = Gushmere::Campaign::StockAuctionVantrel;

namespace {

// Gives the amounts to the tenants in the order of the list. There must be at least as many
// tenants as amounts; further tenants keep their balance.
void SetMoney(CampaignData& data, std::initializer_list<int> amounts) {
    size_t index = 0;
    for (const int amount : amounts) data.Tenants[index++].SetMoney(amount);
}

LandAuctionLocal LandAuctionOf(CampaignData& data) {
    return {LandAuctionConfig::Classic(), LandAuctionAIConfig::Classic(), data, data.ActivePlayer(), 3};
}

Vantrel::StockAuctionVantrel VantrelAuctionOf(CampaignData& data, int stocks) {
    return {data,
            Vantrel::StockAuctionVantrelConfig::Classic(),
            StockAuctionAIConfig::Classic(),
            Vantrel::StockAuctionVantrelAIConfig::Classic(),
            stocks,
            5};
}

// Returns a campaign in its fourth year, when shares are sold for the first time.
CampaignData AtFirstStocks() {
    CampaignData data = Testing::NewCampaign("classic");
    data.Occasion = 4;
    REQUIRE(data.GetStocks() > 0);
    // The years count from 1 and the list from 0, so index 3 belongs to year 4.
    data.LevelStocks[3] = 12;
    return data;
}

}  // namespace

TEST_CASE("the minimum bids for land") {
    const LandAuctionConfig ladder = LandAuctionConfig::Classic();
    // An amount between two prices goes up to the next one, and an amount below the first price
    // becomes 2000.
    CHECK(LandAuctionHelper::FirstValidBid(ladder, 2500) == 3000);
    CHECK(LandAuctionHelper::FirstValidBid(ladder, -5) == 2000);
    CHECK(LandAuctionHelper::PreviousBidPrice(ladder, 2000) == 2000);
    CHECK(LandAuctionHelper::PreviousBidPrice(ladder, 8000) == 6000);
    LandAuctionConfig flat = ladder;
    flat.BidIncrements[1] = 0;
    CHECK_THROWS(LandAuctionHelper::NextBidPrice(flat, 0));
}

TEST_CASE("the poorest opens a land auction; equal balances keep the order of the exchange") {
    CampaignData data = Testing::NewCampaign("classic");
    data.Tenants.pop_back();
    // The balance of 3000 has turn 0, then tenant 1 comes before tenant 0, although both have
    // 5000. A stable sort of the tenants by balance would give the order 2, 0, 1 and fail.
    SetMoney(data, {5000, 5000, 3000});
    LandAuctionLocal auction = LandAuctionOf(data);
    CHECK(auction.TurnOrder(data.Tenants[2]) == 0);
    CHECK(auction.TurnOrder(data.Tenants[1]) == 1);
    CHECK(auction.TurnOrder(data.Tenants[0]) == 2);
}

TEST_CASE("a player who is outbid on land bids again, and everybody pays their last price") {
    CampaignData data = Testing::NewCampaign("classic");
    SetMoney(data, {9000, 8000, 7000, 6000});
    LandAuctionLocal auction = LandAuctionOf(data);
    // Each event adds a word, so a second one would give "ended ended " and fail the check below.
    std::string ends;
    const Base::Subscription ended = auction.AuctionEnded.Subscribe([&](auto&, const auto&) { ends += "ended "; });
    REQUIRE(auction.StartAuction());
    Estate& coveted = *auction.PlayableEstates()[0];
    CHECK_FALSE(auction.MakePlayerBid(coveted));  // refused, because it isn't the player's turn
    for (int i = 0; i < 3; ++i) REQUIRE(auction.ProcessAITurn());
    while (!auction.Done()) {
        if (auction.IsAITurn()) {
            REQUIRE(auction.ProcessAITurn());
        } else {
            REQUIRE(auction.MakePlayerBid(coveted));
        }
    }
    CHECK(ends == "ended ");
    CHECK(data.ActivePlayer().GetCurrentEstate(data) == &coveted);
    CHECK(data.ActivePlayer().Money() == 9000 - coveted.Price);
    CHECK(coveted.TenantName == data.ActivePlayer().Name);
}

TEST_CASE("the value of a diamond appears at the next land auction, whenever it was sold") {
    CampaignData data = Testing::NewCampaign("classic");
    data.ActivePlayer().Diamonds = 1;
    data.UseDiamond(data.ActivePlayer());
    data.FinishLevel(LevelResult{});
    CHECK(data.ActivePlayer().UsedDiamond);
    LandAuctionLocal auction = LandAuctionOf(data);
    auction.IgnoreTenantBalances = true;
    REQUIRE(auction.StartAuction());
    while (!auction.Done()) {
        // A false result is taken to mean that it's the player's turn. The player then bids on the
        // first estate without a bid, so nobody has to be outbid.
        if (auction.ProcessAITurn()) continue;
        const auto isFree = [&](const Estate* estate) { return !auction.EstateHasBid(*estate); };
        REQUIRE(auction.MakePlayerBid(**std::ranges::find_if(auction.PlayableEstates(), isFree)));
    }
    CHECK_FALSE(data.ActivePlayer().UsedDiamond);
}

TEST_CASE("an interrupted land auction restarts at the first price after loading") {
    CampaignData data = Testing::NewCampaign("classic");
    SetMoney(data, {9000, 8000, 7000, 6000});
    {
        // The block destroys the auction after two bids, before the campaign is saved. The loaded
        // campaign knows nothing of these bids, so a new auction shows 2000 for each estate.
        LandAuctionLocal left = LandAuctionOf(data);
        REQUIRE(left.StartAuction());
        REQUIRE(left.ProcessAITurn());
        REQUIRE(left.ProcessAITurn());
    }
    CampaignData loaded = Testing::SaveAndLoad(data);
    const LandAuctionLocal auction = LandAuctionOf(loaded);
    for (const Estate* estate : auction.PlayableEstates()) CHECK(auction.EstateBidPrice(*estate) == 2000);
}

TEST_CASE("a land auction doesn't start without land for all, or with a player who can't pay") {
    CampaignData data = Testing::NewCampaign("classic");
    data.ActivePlayer().SetMoney(1999);
    bool told = false;
    LandAuctionLocal poor = LandAuctionOf(data);
    const Base::Subscription funds = poor.InsufficientPlayerFunds.Subscribe([&](auto&, const auto&) { told = true; });
    CHECK_FALSE(poor.StartAuction());
    CHECK(told);
    poor.IgnoreTenantBalances = true;
    CHECK(poor.StartAuction());

    data.ActivePlayer().SetMoney(50000);
    int free = 3;
    // In area 0, free is 3, 2 and 1 when the first three estates are compared, so they stay
    // available; the others get a year. Three are too few for all tenants, even if balances are
    // ignored.
    for (Estate& estate : data.Estates) {
        if (estate.AreaIndex == 0 && free-- <= 0) estate.Occasion = 1;
    }
    LandAuctionLocal crowded = LandAuctionOf(data);
    crowded.IgnoreTenantBalances = true;
    CHECK_FALSE(crowded.StartAuction());
}

TEST_CASE("the clock auction") {
    CampaignData data = AtFirstStocks();
    SetMoney(data, {10000, 23000, 15000, 1000});
    StockAuction auction(StockAuctionConfig::Classic(), {}, data, data.ActivePlayer(), 1);  // no rival makes a bid
    CHECK(auction.StartingPrice() == 24000);
    auction.Start();
    // The price falls faster at first: half of the 1200 ticks bring it from 24000 to 6000, where
    // an even fall would give 12000.
    for (int tick = 0; tick < 600; ++tick) auction.DoTick();
    CHECK(auction.CurrentPrice() == 6000);

    // Each subcase runs the test from its beginning, so both start with a new campaign after 600
    // ticks.
    SUBCASE("the player bids") {
        auction.MakePlayerBid();
        CHECK(auction.Winner() == &data.ActivePlayer());
        CHECK(data.ActivePlayer().Money() == 4000);
        CHECK(data.ActivePlayer().Stocks == 12);
        CHECK(data.GetStocks() == 0);
    }
    SUBCASE("nobody bids, so the richest tenant gets the shares for nothing") {
        for (int tick = 600; tick < 1199; ++tick) auction.DoTick();
        CHECK(auction.CurrentPrice() == 1);
        auction.DoTick();
        CHECK(auction.Winner() == &data.Tenants[1]);
        CHECK(data.Tenants[1].Money() == 23000);
    }
}

TEST_CASE("sealed offers are accepted once, and equal ones go to the human player") {
    CampaignData data = AtFirstStocks();
    SetMoney(data, {50000, 0, 0, 0});
    StockAuctionBlind auction(data, 1);
    // The offer of 0 stands and the later one of 40000 is ignored. The rivals have no money, so
    // their best offer is 0 too; the tie goes to the player, who keeps all 50000.
    auction.MakePlayerBid(0);
    auction.MakePlayerBid(40000);
    auction.DoAiBids();
    CHECK(&auction.GetWinner() == &data.ActivePlayer());
    CHECK(data.ActivePlayer().Money() == 50000);
    CHECK(data.ActivePlayer().Stocks == 12);
}

TEST_CASE("the ascending auction's minimum bids begin at the first offer") {
    CampaignData data = AtFirstStocks();
    SetMoney(data, {90000, 90000, 90000, 90000});
    auto auction = VantrelAuctionOf(data, 10);
    CHECK(auction.StartingBid() == 10000);
    // An offer between two steps is moved to a valid one: 15000 becomes 14000 before the start,
    // but 16000 when the player bids it in the running auction.
    CHECK(auction.GetCorrectBid(15000) == 14000);
    auction.StartAuction();
    auction.MakePlayerBid(15000);
    CHECK(auction.CurrentHighestBid() == 16000);
    auction.MakePlayerBid(30000);  // this bid has no effect, since the player's bid is already the highest
    CHECK(auction.CurrentHighestBid() == 16000);
    while (!auction.Finished()) auction.Update(0.1f);
    CHECK(auction.CurrentRoundTime() > 9);
    CHECK(auction.CurrentHighestBidder()->Tenant->Stocks == 12);
}

TEST_CASE("if no rival can open an ascending auction, the richest one gets the shares") {
    CampaignData data = AtFirstStocks();
    // Plays an auction in which the player never bids, with the balances at the time of the call.
    // The limit of 4000 steps of 0.25 keeps a failure from looping forever.
    const auto run = [&data] {
        auto auction = VantrelAuctionOf(data, 12);
        auction.StartAuction();
        for (int i = 0; i < 4000 && !auction.Finished(); ++i) auction.Update(0.25f);
        return auction.Finished();
    };
    SUBCASE("the richest rival pays as much as possible") {
        SetMoney(data, {90000, 3500, 200, 100});
        CHECK(run());
        CHECK(data.Tenants[1].Stocks == 12);
        CHECK(data.Tenants[1].Money() == 500);
    }
    SUBCASE("the mayor counts down before the auction ends") {
        SetMoney(data, {90000, 500, 200, -100});
        auto auction = VantrelAuctionOf(data, 12);
        auction.StartAuction();
        while (auction.Time() < 11) auction.Update(0.25f);
        CHECK(auction.CurrentRoundTime() == 0);
        while (!auction.Deadlocked()) auction.Update(0.25f);
        CHECK(auction.CurrentRoundTime() == 9);
    }
    SUBCASE("a player who could pay, but doesn't bid, gets no shares") {
        // Only the player could open this auction. Since no bid comes, the shares go to the
        // richest rival, although 500 isn't enough for a bid.
        SetMoney(data, {90000, 500, 200, -100});
        CHECK(run());
        CHECK(data.ActivePlayer().Stocks == 0);
        CHECK(data.Tenants[1].Stocks == 12);
    }
    SUBCASE("if nobody can pay, the richest tenant gets the shares for nothing") {
        // Now 800 is too little for the player as well, who therefore counts among the tenants and
        // is the richest of them.
        SetMoney(data, {800, 500, 200, -100});
        CHECK(run());
        CHECK(data.ActivePlayer().Stocks == 12);
        CHECK(data.ActivePlayer().Money() == 800);
    }
}

TEST_CASE("rivals don't buy a majority before the end game") {
    CampaignData data = AtFirstStocks();
    // With the 12 shares for sale this rival would have 52, which counts as a majority.
    data.Tenants[1].Stocks = 40;
    const auto bid = [&] {
        return RivalAI::CalculateRivalBids(StockAuctionAIConfig::Classic(), 12, data, 1)[0].second;
    };
    CHECK(bid() == 0);
    data.Occasion = data.Campaign->GetMaxOccasions() + 1;
    CHECK(bid() > 0);
}
