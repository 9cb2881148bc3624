#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/screens/stocks/DLCStockExchange.hpp"
#include "client/screens/stocks/StockOfferInput.hpp"
#include "client/screens/stocks/TenantStockBidUI.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// A game in which a share auction is open and all tenants have money.
struct StockGame : TownGame {
    explicit StockGame(const std::string& campaign, bool hasWindow = false, const std::string& language = "english")
        : TownGame(campaign, hasWindow, language) {
        while (Data().GetStocks() < 1) ++Data().Occasion;
        for (auto& tenant : Data().Tenants) tenant.SetMoney(30000 + 4000 * Data().IndexOf(tenant));
        Stocks = Data().GetStocks();
    }
    void Open(const std::string& room) {
        OpenTown();
        Screen = Street().OpenScreen("screens/stocks_" + room);
        Hand.Wait(2);
    }
    int CountStocks() {
        int all = 0;
        for (const auto& tenant : Data().Tenants) all += tenant.Stocks;
        return all;
    }
    int Stocks = 0;
    Engine::Handle<TownScreen> Screen;
};

}  // namespace

TEST_CASE("A player who stops the clock pays the displayed price, even if the game crashes then") {
    StockGame game("gushmere");
    game.Open("clock");
    game.Hand.Click("playerButton");
    game.Hand.Wait(3);
    CHECK_THROWS(game.Hand.Click("exitButton"));
    for (auto& tenant : game.Data().Tenants) {
        if (&tenant != &game.Player()) tenant.SetMoney(0);  // the others have no money, so that nobody else can buy
    }
    game.Hand.Wait(6);
    const int money = game.Player().Money();
    const Engine::PixelPoint button = game.Hand.FindVisibleCentre("playerButton");
    game.Hand.Click("playerButton");
    CHECK(game.Player().Stocks == game.Stocks);
    CHECK(game.Player().Money() < money);
    game.Hand.Wait(1);  // the counter takes a moment to reach the price
    const std::string price = game.Screen->GetNode().Find<MoneyCounterDisplay>("moneyDisplay")->GetText();
    CHECK("¥" + std::to_string(money - game.Player().Money()) == price);
    const int left = game.Player().Money();
    // Late clicks at the same position mustn't close the screen before the player can have read the result.
    for (const float late : {0.1f, 0.8f}) {
        game.Hand.Wait(late);
        game.Hand.Press(button);
        game.Hand.Release(button);
    }
    REQUIRE(game.Screen);
    game.Hand.Wait(3);
    game.Hand.Click("playerButton");
    game.Hand.Step(2);
    CHECK_FALSE(game.Screen);
    CHECK(game.TakeLines("") == 0);
    REQUIRE(game.Campaigns.LoadCampaign("mine"));
    CHECK(game.Player().Money() == left);
    CHECK(game.Player().Stocks == game.Stocks);
    CHECK(game.Data().GetStocks() == 0);
}

TEST_CASE("Return starts the clock, and only buys once the player can have seen that") {
    StockGame game("gushmere");
    game.Player().SetMoney(1'000'000);
    game.Open("clock");
    for (int i = 0; i < 2; ++i, game.Hand.Wait(1)) game.Hand.Type(Engine::Key::Return);  // meant for the mayor's text
    CHECK(game.CountStocks() == 0);
    for (int i = 0; i < 9 && game.Hand.Find("playerButton").FindAll("chosen_frame").empty(); ++i)
        game.Hand.Type(Engine::Key::Tab);
    const int before = game.Player().Stocks;
    for (int i = 0; i < 2; ++i) game.Hand.Type(Engine::Key::Return);
    CHECK_THROWS(game.Hand.Click("exitButton"));  // hidden while the price is falling
    CHECK(game.Player().Stocks == before);
    game.Hand.Wait(0.5f);
    game.Hand.Type(Engine::Key::Return);
    CHECK(game.Player().Stocks == before + game.Stocks);
}

TEST_CASE("An interrupted auction continues with the same rivals") {
    StockGame game("gushmere");
    int prices[2]{};
    for (int& price : prices) {
        game.Campaigns.SaveCurrentCampaign(false);
        game.Open("clock");
        game.Hand.Click("playerButton");
        for (int i = 0; i < 60 && game.CountStocks() == 0; ++i) game.Hand.Wait(0.5);
        const auto buyer = std::ranges::find_if(game.Data().Tenants, [](const auto& one) { return one.Stocks > 0; });
        REQUIRE(buyer != game.Data().Tenants.end());
        price = 30000 + 4000 * game.Data().IndexOf(*buyer) - buyer->Money();
        buyer->SetMoney(buyer->Money() + price);  // undoes the purchase, to repeat the same auction
        buyer->Stocks = 0;
        game.Data().LevelStocks[static_cast<size_t>(game.Data().Occasion) - 1] = game.Stocks;
    }
    CHECK(prices[0] > 0);
    CHECK(prices[0] == prices[1]);
}

TEST_CASE("An auction pauses while its window is in the background") {
    for (const char* room : {"clock", "vantrel"}) {
        CAPTURE(room);
        StockGame game(std::string_view(room) == "clock" ? "gushmere" : "vantrel");
        game.Open(room);
        game.Hand.Click(std::string_view(room) == "clock" ? "playerButton" : "navButton");
        game.Hand.Step(3);
        game.App.Screen.HasFocus = false;
        game.Hand.Wait(60);
        CHECK(game.CountStocks() == 0);
        game.App.Screen.HasFocus = true;
        game.Hand.Wait(60);
        CHECK(game.CountStocks() == game.Stocks);
    }
}

TEST_CASE("A double click on the clock's \"Begin\" buys nothing") {
    StockGame game("gushmere");
    game.Open("clock");
    const Engine::PixelPoint button = game.Hand.FindVisibleCentre("playerButton");
    for (int i = 0; i < 2; ++i) {
        game.Hand.Press(button);
        game.Hand.Release(button);
        game.Hand.Wait(0.15f);
    }
    CHECK(game.CountStocks() == 0);
    CHECK(game.Data().GetStocks() == game.Stocks);
}

TEST_CASE("If nobody stops the clock, it runs for 24 seconds and the shares are free") {
    StockGame game("gushmere");
    for (auto& tenant : game.Data().Tenants) tenant.SetMoney(-100);
    game.Player().SetMoney(0);
    game.Open("clock");
    game.Hand.Click("playerButton");
    game.Hand.Wait(23.5);
    CHECK(game.Player().Stocks == 0);
    game.Hand.Wait(1);
    CHECK(game.Player().Stocks == game.Stocks);
    CHECK(game.Player().Money() == 0);
    CHECK(game.TakeLines("") == 0);
}

TEST_CASE("The clock waits while its help is open, also for players without enough money") {
    StockGame game("gushmere");
    game.Player().SetMoney(0);
    game.Open("clock");
    game.Hand.Click("playerButton");
    game.Hand.Step(2);
    CHECK_FALSE(game.Hand.Find("playerButton").Require<Engine::Button>().Interactable);
    for (const bool byKey : {false, true}) {
        game.Hand.Wait(1);
        game.Hand.Click("tab");
        game.Hand.Wait(1);
        const auto& price = *game.Screen->GetNode().Find<MoneyCounterDisplay>("moneyDisplay");
        const std::string shown = price.GetText();
        game.Hand.Wait(2);
        CHECK(price.GetText() == shown);
        byKey ? game.Hand.Type(Engine::Key::Escape) : game.Hand.Click("tab");
        game.Hand.Wait(2);
        CHECK(price.GetText() != shown);
    }
    CHECK(game.Screen);
}

TEST_CASE("Sealed offers are opened once, the highest bidder pays, and each pile of money shows its offer") {
    StockGame game("underground");
    game.Player().LoanUnits = 1;
    const int most = 30000 - game.Data().Campaign->LoanUnitSize;
    game.Open("sealed");
    game.Hand.Click("offerField");
    game.Hand.Type("30000");
    game.Hand.Step(2);
    CHECK_FALSE(game.Hand.Find("submissionButton").Require<Engine::Button>().Interactable);
    game.Hand.Click("allInButton");
    game.Hand.Click("submissionButton");
    CHECK(game.CountStocks() == game.Stocks);
    game.Hand.Step(2);
    game.Hand.Click("submissionButton");  // a second click must not submit another offer
    game.Hand.Wait(20);
    CHECK(game.CountStocks() == game.Stocks);
    CHECK(game.Screen->GetNode().FindAll("tenantBid").front()->Require<Engine::Label>().Text == FormatPrice(most));
    game.Hand.Click("closeButton");
    game.Hand.Step(2);
    CHECK_FALSE(game.Screen);
    CHECK(game.TakeLines("") == 0);
}

TEST_CASE("The last bidder gets the shares, and an outbid player can bid again") {
    StockGame game("vantrel");
    game.Player().SetMoney(90000);
    game.Open("vantrel");
    game.Hand.Click("navButton");
    int bids = 0;
    for (int i = 0; i < 400 && game.CountStocks() == 0; ++i) {
        game.Hand.Wait(0.5);
        if (game.CountStocks() > 0 || !game.Hand.Find("confirmButton").Require<Engine::Button>().Interactable) continue;
        game.Hand.Click("confirmButton");
        ++bids;
    }
    CHECK(bids > 1);
    CHECK(game.Player().Stocks == game.Stocks);
    game.Hand.Wait(4);  // the winner is shown before the player can leave the screen
    game.Hand.Click("navButton");
    game.Hand.Step(2);
    CHECK_FALSE(game.Screen);
    CHECK(game.TakeLines("") == 0);
}

TEST_CASE("A bid never uses a sum that a rival has just changed on the button") {
    StockGame game("vantrel");
    game.Player().SetMoney(90000);
    game.Open("vantrel");
    game.Hand.Click("navButton");
    game.Hand.Wait(0.5);
    const Engine::PixelPoint button = game.Hand.FindVisibleCentre("confirmButton");
    const auto& news = *game.Screen->GetNode().Find<Engine::Label>("rightText");
    const auto awaitRival = [&, before = news.Text] {
        for (int i = 0; i < 2000 && news.Text == before; ++i) game.Hand.Step();
        REQUIRE(news.Text != before);
    };
    SUBCASE("While the player holds the button") {
        game.Hand.Press(button);
        awaitRival();
    }
    SUBCASE("Just before the player presses the button") {
        awaitRival();
        game.Hand.Wait(0.2f);
        game.Hand.Press(button);
    }
    const std::string said = news.Text;
    game.Hand.Step(2);
    game.Hand.Release(button);
    game.Hand.Step(2);
    CHECK(news.Text == said);
    game.Hand.Wait(1);
    game.Hand.Click("confirmButton");
    CHECK(news.Text != said);
}

TEST_CASE("A bid can be raised up to the player's money, and lowered to the minimum") {
    StockGame game("vantrel");
    game.Open("vantrel");
    const auto button = [&](const char* id) -> auto& { return game.Hand.Find(id).Require<Engine::Button>(); };
    const auto press = [&](const char* id) {
        int times = 0;
        for (; button(id).Interactable; ++times) {
            game.Hand.Click(id);
            game.Hand.Step(2);
        }
        return times;
    };
    game.Hand.Click("navButton");
    game.Hand.Step(2);
    CHECK_FALSE(button("lowerButton").Interactable);
    const int steps = press("raiseButton");
    CHECK(steps > 2);
    CHECK(press("lowerButton") == steps);
    CHECK(press("raiseButton") == steps);
    game.Hand.Click("confirmButton");
    game.Hand.Wait(15);
    CHECK(game.Player().Stocks == game.Stocks);  // the player gets all shares on sale
    CHECK(game.Player().Money() < 3000);
    CHECK(game.TakeLines("") == 0);
}

TEST_CASE("If no rival can pay the first price, a player who only waits still doesn't get the shares") {
    StockGame game("vantrel");
    const auto& data = game.Data();
    for (auto& tenant : game.Data().Tenants) tenant.SetMoney(&tenant == &data.ActivePlayer() ? 20000 : 1200);
    game.Open("vantrel");
    game.Hand.Click("navButton");
    game.Hand.Wait(30);
    CHECK(game.CountStocks() == game.Stocks);
    CHECK(game.Player().Stocks == 0);
    CHECK(game.TakeLines("") == 0);
}

TEST_CASE("If no tenant has any money, the shares are free") {
    StockGame poor("vantrel");
    for (auto& tenant : poor.Data().Tenants) tenant.SetMoney(0);
    poor.Open("vantrel");
    poor.Hand.Click("navButton");
    poor.Hand.Wait(25);
    CHECK(poor.CountStocks() == poor.Stocks);
    poor.Hand.Click("navButton");
    CHECK(poor.TakeLines("") == 0);
}

TEST_CASE("The mayor's second call comes seven seconds after a bid") {
    StockGame game("vantrel");
    const auto config = Campaign::StockAuctionVantrel::StockAuctionVantrelConfig::Classic();
    const std::pair<float, const char*> calls[] = {{2.9f, ""},
                                                   {3.5f, "Going once"},
                                                   {4.1f, "Going once."},
                                                   {6.5f, "Going once..."},
                                                   {7.2f, "Going once...\nGoing twice"},
                                                   {8.6f, "Going once...\nGoing twice..."},
                                                   {9.f, "Going once...\nGoing twice...."}};
    for (const auto& [seconds, text] : calls) CHECK(DLCStockExchange::GetTimerText(config, seconds) == text);
}

TEST_CASE(
    "Piles of money show a bid in large units, slow down near the second-highest bid, and end at sixteen stacks") {
    const auto build = [](BidPile pile) {
        std::string pieces;
        while (!pile.IsComplete() && !pile.IsFull()) {
            pieces += "SBC"[static_cast<int>(pile.GetNext())];
            pile.Add(pile.GetNext());
        }
        return pieces;
    };
    CHECK(build({0, false, -1}).empty());
    CHECK(build({23450, false, -1}) == "SSBBBCCCCC");
    CHECK(build({23000, true, 18000}) == "SBBBBBBBBBBBBB");
    CHECK(build({900000, false, -1}) == std::string(16, 'S'));
}

TEST_CASE("Offers are accepted in all common formats") {
    StockGame game("underground");
    CHECK(StockOffer::Parse("12000") == 12000);
    CHECK(StockOffer::Parse("1'234'567") == 1234567);
    for (const char* text : {"", "'", "12k", "-", "99999999999999999999"}) CHECK_FALSE(StockOffer::Parse(text));
    game.Player().LoanUnits = 1000;
    CHECK(StockOffer::GetMaxOffer(game.Data()) == 1);
}
