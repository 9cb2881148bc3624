#include "client/screens/recaps/YearRecap.hpp"
#include "client/screens/stocks/StockYears.hpp"
#include "engine/net/Http.hpp"
#include "tests/client/OnlineGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A year's share shows its price; that of the final rounds is shown when it is known") {
    struct Case {
        int Now;
        size_t Years;
        int Occasion;
        std::optional<int> Stocks;
        int Final;
    };
    // No shares are sold in the first year, so that year isn't shown.
    for (const auto& [now, count, occasion, stocks, final] :
         {Case{2, 17, 2, 0, 0}, Case{9, 17, 16, 16, 0}, Case{9, 17, 17, std::nullopt, 1}, Case{17, 17, 17, 12, 1},
          Case{18, 17, 17, 12, 1}, Case{18, 17, 18, 12, 2}, Case{19, 18, 19, 12, 3}}) {
        CAPTURE(now);
        CAPTURE(occasion);
        OnlineGame game(now);
        game.Campaign.Online.UpdateOccasionData(game.Campaign.Data());
        const auto years = GetStockYears(game.Campaign.Data(), game.Campaign.Recaps());
        CHECK(years.size() == count);
        const auto year = std::ranges::find(years, occasion, &StockYear::Occasion);
        REQUIRE(year != years.end());
        CHECK(year->Stocks == stocks);
        CHECK(year->Final == final);
    }
}

TEST_CASE("An offer is sent once; if refused it can be changed, and if accepted it is paid and removed") {
    OnlineGame game(9);
    std::vector<int> offers;
    Engine::Promise<> answer;
    game.Campaign.Online.StockAuctionOffer = [&](int, int offer) {
        offers.push_back(offer);
        return answer = {};
    };
    game.OpenTown();
    game.Street().OpenScreen("screens/stocks_online");
    game.Hand.Wait(1);
    game.Hand.Click("allInButton");
    game.Hand.Click("submissionButton");
    CHECK_THROWS(game.Hand.Click("submissionButton"));
    answer.Reject(Engine::HttpError("no answer", {}));
    game.Hand.Step(2);
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    CHECK(game.IsShown("submissionButton"));
    CHECK(game.Player().Money() == 34500);
    CHECK(TownState::Now()->IsDue(Due::Shares));

    game.Hand.Click("submissionButton");
    answer.Resolve();
    CHECK(game.Player().Money() == 0);
    CHECK_FALSE(TownState::Now()->IsDue(Due::Shares));
    game.Hand.Wait(1);
    CHECK_FALSE(game.Street().GetOpenScreen());
    CHECK(offers == std::vector{34500, 34500});
    CHECK(game.GetLines() == "");
}

TEST_CASE("All letters of a year are opened except those of eliminated players, with their original names") {
    OnlineGame game(9);
    game.Campaign.Online.UserNameMap[8] = "<b>@{year}</b>";
    game.Campaign.EndAuctions();
    game.Campaign.Campaigns.CampaignSave->MultiplayerData->OccasionRecapSeen = 8;
    game.Campaign.Status(2).KnockoutOccasion = 9;
    game.Campaign.Status(3).KnockoutOccasion = 10;
    game.OpenTown();
    int entered = 0;
    const auto listening =
        TownEvents::Of(game.Street().GetScene()).TownEntered.Subscribe([&](auto&, auto&) { ++entered; });
    auto& recap = dynamic_cast<YearRecap&>(game.Street().OpenScreen("screens/recaps/year"));
    recap.Show({.Occasion = 8, .Page = RecapPage::Stocks});
    game.Hand.Wait(1);
    CHECK_FALSE(game.IsShown("closeButton"));
    game.Hand.Click("skipOverlay");
    game.Hand.Wait(4);
    std::string names;
    for (auto* name : recap.GetNode().FindAll("tenantName")) names += name->Require<Engine::Label>().Text + ";";
    using Engine::PlainText;
    CHECK(names == PlainText("Ada") + ";" + PlainText("<b>@{year}</b>") + ";" + PlainText("小川 Ogawa") + ";");
    CHECK(game.IsShown("winnerStamp"));
    CHECK(game.IsShown("backButton"));
    CHECK(entered == 0);
    game.Hand.Click("closeButton");
    game.Hand.Step(2);
    CHECK(entered == 1);
    CHECK_FALSE(game.Street().GetOpenScreen());
    CHECK(game.GetLines() == "");
}

TEST_CASE("The land's recap shows the player's offers, and marks the accepted ones") {
    OnlineGame game(9);
    game.Campaign.EndAuctions();
    game.Campaign.Campaigns.CampaignSave->MultiplayerData->OccasionRecapSeen = 9;
    game.OpenTown();
    auto& recap = dynamic_cast<YearRecap&>(game.Street().OpenScreen("screens/recaps/year"));
    recap.Show({.Occasion = 8, .Page = RecapPage::Land});
    game.Hand.Step(3);
    game.Hand.Click("skipOverlay");
    game.Hand.Wait(4);
    std::string list;
    for (const Engine::Node* line : recap.GetNode().FindAll("offer")) {
        const Engine::Node& row = *line->GetParent();
        list += line->Require<Engine::Label>().Text + (row.Find("won")->IsActive() ? " won;" : ";");
    }
    CHECK(list == "\u00a55'000;\u00a54'000;\u00a53'000;\u00a52'000 won;");
}
