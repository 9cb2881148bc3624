/*
 * Checks when the online town announces a completed year, how its recap is paged through, and how
 * its rows and purchases are put together. In the cases with a running town, EndAuctions completes
 * the year, and the recap appears when the town opens or ShowDue is called. OccasionRecapSeen in
 * the save remembers the last year shown, so that it isn't announced twice. Other cases change the
 * recap data and call the functions for players, pages, rows and purchases directly, without
 * opening the town.
 */
#include <utility>

#include "client/mpcampaign/YearRecaps.hpp"
#include "client/screens/recaps/RecapPurchases.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/street/Jill.hpp"
#include "tests/client/OnlineGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Returns a reference, because the tests also set the year that was seen last.
int& Seen(OnlineGame& game) { return game.Campaign.Campaigns.CampaignSave->MultiplayerData->OccasionRecapSeen; }

// The wait comes first, because the message must have appeared before its button can be clicked.
void Hear(OnlineGame& game) {
    game.Hand.Wait(4);
    game.Hand.Click("okButton");
}

}  // namespace

TEST_CASE("The first year's recap has an introduction, and can be repeated") {
    OnlineGame game(2);
    game.Campaign.EndAuctions();
    game.Campaign.Recaps().back().Stocks = 5;
    // Both players missed year 1; the second one is an AI.
    game.Campaign.Info(1).AfkOccasions = game.Campaign.Info(2).AfkOccasions = {1};
    game.OpenTown();
    // Three messages precede the recap. ShowDue is called during each of them, and must neither
    // open the recap too early nor start the messages again.
    for (int message = 0; message < 3; ++message) {
        CHECK_FALSE(game.Street().GetOpenScreen());
        CHECK(Seen(game) == 0);  // the recap doesn't count as seen yet, in case the player leaves now
        game.App.FindScene("town")
            ->Find("online")
            ->Require<YearRecaps>()
            .ShowDue();  // the game calls this after each update about the other players
        Hear(game);
    }
    game.Hand.Wait(1);
    REQUIRE(game.IsShown("tenantsRoot"));
    CHECK(Seen(game) == 1);
    // Goes forward through the recap, back to the first page, and forward again to the end. The
    // overlay doesn't appear on each page, so it is only clicked away if it's there.
    for (const char* next : {"nextButton", "continueRecapButton", "backButton", "backRecapButton", "nextButton",
                             "continueRecapButton", "closeButton"}) {
        if (game.IsShown("skipOverlay")) game.Hand.Click("skipOverlay");
        game.Hand.Wait(6);
        game.Hand.Click(next);
        game.Hand.Step(3);
    }
    CHECK_FALSE(game.Street().GetOpenScreen());
    game.Street().BuildingClicked(BuildingType::TOWNHALL);
    game.Hand.Wait(4);
    game.Hand.Click("0/button");
    game.Hand.Step(2);
    // The value 5 is none that this recap would store, so it reveals whether repeating the recap
    // changes the year seen last.
    Seen(game) = 5;
    game.Hand.Click("confirmButton");
    game.Hand.Step(3);
    CHECK(game.IsShown("tenantsRoot"));
    CHECK(Seen(game) == 5);
    CHECK(game.GetLines() == "");
}

TEST_CASE("After watching a year, its recap continues where it was left") {
    OnlineGame game(2);
    game.Campaign.EndAuctions();
    game.Campaign.Open();
    // Simulates the return from a watched level of year 1. The year is handed over before any time
    // passes in the opened town.
    SceneSwitcher::Instance()->HandOver.Town.RecapOccasion = 1;
    game.Hand.Wait(0.5f);
    REQUIRE(game.IsShown("tenantsRoot"));
    // The page that is resumed comes without the overlay, but the next one, which the player
    // hasn't seen yet, has it again.
    CHECK_FALSE(game.IsShown("skipOverlay"));
    game.Hand.Click("nextButton");
    game.Hand.Step(3);
    game.Hand.Click("skipOverlay");
    game.Hand.Wait(4);
    CHECK(game.Hand.Find("continueRecapButton/label").Require<Engine::Label>().Text == "To town");
    game.Hand.Click("continueRecapButton");
    game.Hand.Step(3);
    CHECK_FALSE(game.Street().GetOpenScreen());
    game.App.FindScene("town")
        ->Find("online")
        ->Require<YearRecaps>()
        .ShowDue();  // the game calls this after each update about the other players
    game.Hand.Wait(1);
    CHECK_FALSE(game.Street().GetOpenScreen());
}

TEST_CASE("A year that ends while the player is in a shop is announced afterwards") {
    OnlineGame game(2);
    game.OpenTown();
    game.Street().BuildingClicked(BuildingType::TOWNHALL);
    game.Hand.Wait(3);
    REQUIRE(game.Street().activePanel == BuildingType::TOWNHALL);
    game.Campaign.EndAuctions();
    game.App.FindScene("town")->Find("online")->Require<YearRecaps>().ShowDue();
    // However long the player stays, the recap must not push the shop aside.
    game.Hand.Wait(20);
    CHECK(game.Street().activePanel == BuildingType::TOWNHALL);
    game.Street().BuildingClicked(BuildingType::NONE);
    // Messages may come before the recap, so they are confirmed until a screen opens, for at most
    // 20 rounds.
    for (int i = 0; i < 20 && !game.Street().GetOpenScreen(); ++i) {
        game.Hand.Wait(1);
        if (game.IsShown("okButton")) game.Hand.Click("okButton");
    }
    CHECK(game.Street().GetOpenScreen());
}

TEST_CASE("The wagon's driver doesn't delay the message that all others have finished") {
    OnlineGame game(9);
    game.Campaign.Status(0).LatestLandOccasion = game.Campaign.Status(0).LatestStockOccasion = 9;
    // Seat 1's bid for land is the only thing missing, so the year isn't complete yet and the
    // driver can talk.
    game.Campaign.Status(1).LatestLandOccasion = 8;
    game.OpenTown();
    game.Hand.Wait(1);
    Jill& driver = *game.Street().GetJill();
    driver.DisplayPanel();
    REQUIRE(driver.IsPanelOpen());
    game.Campaign.Status(1).LatestLandOccasion = 9;
    game.Campaign.EndAuctions();
    game.App.FindScene("town")->Find("online")->Require<YearRecaps>().ShowDue();
    // Only three steps pass, so the driver's panel has to give way at once.
    game.Hand.Step(3);
    CHECK_FALSE(driver.IsPanelOpen());
    CHECK(game.IsShown("tenantsRoot"));
}

TEST_CASE("Players who gave up later are named in their years") {
    OnlineGame game(9);
    auto& leaver = game.Campaign.Info(1);
    // Moves the player's ID to OldUserID and leaves -1 behind: the seat is an AI's now, but its
    // former owner is still known.
    leaver.OldUserID = std::exchange(leaver.UserID, -1);
    leaver.IsBot = true;
    game.Campaign.Recaps()[1].PlayerRecaps[1].UserID = -1;  // simulates that an AI had taken over the seat by that year
    const auto& online = game.Campaign.Online;
    // Recaps()[1] belongs to year 2, because years count from 1. Year 1 still has the person's
    // entry and must name the leaver, while year 2 must show an AI.
    CHECK(online.GetPlayersOfRecap(1)[1].UserID == leaver.OldUserID);
    CHECK(online.GetPlayersOfRecap(2)[1].IsBot);
}

TEST_CASE("A year is complete when all active players have finished it and bid for the next") {
    struct Case {
        bool HasBid;
        int Seen;
        bool IsDue;
    };
    // In year 9 the recap is about year 8. If 7 was seen last, it is due as soon as the auctions
    // have ended; if 8 was, it isn't shown again.
    for (const auto& [hasBid, seen, isDue] : {Case{true, 7, true}, Case{true, 8, false}, Case{false, 7, false}}) {
        CAPTURE(hasBid);
        CAPTURE(seen);
        OnlineGame game(9);
        if (hasBid) game.Campaign.EndAuctions();
        Seen(game) = seen;
        game.OpenTown();
        game.Hand.Wait(1);
        CHECK(game.IsShown("tenantsRoot") == isDue);
    }
}

TEST_CASE("A recap that closes before the new year's data has arrived opens again with it") {
    OnlineGame game(9);
    game.Campaign.EndAuctions();
    // Stays open until the test resolves it, so that the new year's data is still on its way when
    // the recap is closed.
    Engine::Promise<Multiplayer::Models::OccasionData> late;
    game.Campaign.Online.GetOccasionData = [&] { return late; };
    game.OpenTown();
    game.Hand.Wait(1);
    REQUIRE(game.Street().GetOpenScreen());
    game.Street().GetOpenScreen()->Leave();
    game.Hand.Wait(1);
    REQUIRE_FALSE(game.Street().GetOpenScreen());
    // The unusual amount proves that the late data has reached the player.
    game.Campaign.Online.LastOccasionData->PlayerMoney = 777;
    late.Resolve(*game.Campaign.Online.LastOccasionData);
    game.Hand.Step(2);
    CHECK(game.Player().Money() == 777);
}

TEST_CASE("After the last regular year no land is sold") {
    using enum RecapPage;
    // The first flag is the direction, with true for forward, and the second one leaves out the
    // land page. The order is thus Level, Land, Stocks, or Level, Stocks without land. After the
    // last page there is none.
    CHECK(FindNextPage(Level, true, false) == Land);
    CHECK(FindNextPage(Level, true, true) == Stocks);
    CHECK(FindNextPage(Stocks, false, true) == Level);
    CHECK(FindNextPage(Stocks, false, false) == Land);
    CHECK_FALSE(FindNextPage(Stocks, true, false));
}

TEST_CASE("The recap shows the lowest result first; of two equal ones the first wins") {
    OnlineGame game(3);
    auto& recap = game.Campaign.Recaps().front();
    auto players = game.Campaign.Online.GetPlayersOfRecap(1);
    // Writes the profits to the players' entries in order, and returns the rows as text. Rows stay
    // in the order of the players; Entry is the position at which a player is shown, and a star
    // marks the winner. There must not be more profits than entries.
    const auto show = [&](std::initializer_list<int> profits) {
        auto own = recap.PlayerRecaps.begin();
        for (const int profit : profits) (own++)->Profit = profit;
        std::string rows;
        for (const auto& row : GetLevelRecap(recap, players, *game.Campaign.Data().Campaign)) {
            rows += std::to_string(row.Entry) + (row.IsWinner ? "*" : "") + " ";
        }
        return rows;
    };
    // The second player's -50 is the lowest result and gets position 0. The two with 300 follow as
    // 1 and 2 in their order, and 1200 comes last and wins.
    CHECK(show({300, -50, 1200, 300}) == "1 0 3* 2 ");
    // Two players have 900. Both are shown last, at positions 2 and 3, but only the first of them
    // wins.
    CHECK(show({900, -50, 900, 300}) == "2* 0 3 1 ");
    recap.PlayerRecaps[0].LeaseRefund = 900;  // the profit consists only of the refund for returned land
    CHECK(show({900, -50, 800, 300}) == "1 0 3* 2 ");
    // Without the refund the first player has 0 and the others have losses, so the year has no
    // winner.
    CHECK(show({900, -50, -60, -70}) == "3 2 1 0 ");
    recap.PlayerRecaps[0].LeaseRefund = 0;
    players.erase(players.begin());  // removes the best player, who has left the game
    // Only three rows are left, and none has a star: the remaining best, with 800, doesn't inherit
    // the victory of the one who left with 900.
    CHECK(show({900, -50, 800, 300}) == "0 2 1 ");
}

TEST_CASE("A year's deals are shown with their owners and effects") {
    for (const char* name : {"gushmere_mpmap", "vantrel"}) {
        CAPTURE(name);
        OnlineGame game(3, name);
        const auto& definition = *game.Campaign.Data().Campaign;
        auto& recap = game.Campaign.Recaps().front();
        auto& taken = recap.PlayerRecaps.front().TakenSaloonOffers;
        recap.SaloonOffers.clear();
        taken.clear();
        for (const auto& deal : definition.SaloonOffers) {
            // The deals are numbered from 1, and the same number goes into the recap and the first
            // player's list, so that this player has taken all of them.
            taken.push_back(static_cast<int>(taken.size()) + 1);
            const std::vector<Fix32> drawn(deal.LevelModifiers.size(), Fix32(0.5));
            recap.SaloonOffers.push_back(Multiplayer::Models::SaloonOffer::FromOffer(
                Campaign::SaloonOffer(taken.back(), deal, 0, 0, Fix32(0.5), drawn)));
        }
        const auto rows = GetLevelRecap(recap, game.Campaign.Online.GetPlayersOfRecap(1), definition);
        const auto bought = GetRecapPurchases(rows.front(), definition);
        CHECK(std::ranges::count(bought, true, &RecapPurchase::IsDeal) == std::ssize(taken));
        for (const RecapPurchase& one : bought) {
            CAPTURE(one.Text);
            CHECK(one.Picture);
            // These characters would be remains of a text's key or of a placeholder that wasn't
            // filled in.
            CHECK(one.Text.find_first_of("@{_") == std::string::npos);
            // A deal must tell its effect in numbers. Zeros don't count, because an effect of 0
            // would mean that the value was lost.
            if (one.IsDeal) CHECK(std::ranges::any_of(one.Text, [](char c) { return c >= '1' && c <= '9'; }));
        }
    }
}
