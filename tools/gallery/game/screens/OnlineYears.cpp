/*
 * Photographs the screens of an online campaign without a server: auctions, the town, recaps and
 * news. Each picture builds an OnlineCampaign for some year, changes the players' entries if
 * needed, opens the town and waits for the moment to capture. Changes come before Open, because
 * that is when the entries are handed to the campaign. OpenYear does this for a plain year, and
 * OpenRecap also ends the auctions so that the previous year has a recap to show.
 */
#include "client/mpcampaign/MultiplayerStreet.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/net/Http.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/town/OnlineCampaign.hpp"

using namespace Gushmere::Client;

namespace {

// The OnlineCampaign may be a temporary, because what it sets up lives in the shared managers and
// outlasts it.
MainStreet& OpenYear(Gallery::Stage& stage, int occasion) {
    stage.Clear();
    Gallery::OnlineCampaign(occasion).Open();
    stage.Hand.Wait(3);
    return MainStreet::Of(*stage.App.FindScene(SceneSwitcher::TownSceneName));
}

// Opens a page of the recap of the previous year.
void OpenRecap(Gallery::Stage& stage, int occasion, RecapPage page) {
    stage.Clear();
    Gallery::OnlineCampaign game(occasion);
    // Adds the recap of the previous year, which the constructor leaves out. Without it, there
    // would be no data for the page shown below.
    game.EndAuctions();
    // Lifts the mark past the recap just added, so it counts as seen and the page comes from the
    // Show call below.
    game.Campaigns.CampaignSave->MultiplayerData->OccasionRecapSeen = occasion;
    game.Open();
    stage.Hand.Wait(1);
    MainStreet& street = MainStreet::Of(*stage.App.FindScene(SceneSwitcher::TownSceneName));
    dynamic_cast<YearRecap&>(street.OpenScreen("screens/recaps/year")).Show({occasion - 1, page});
}

}  // namespace

PICTURES(stocks_online) {
    const std::pair<const char*, int> years[]{{"first", 7}, {"middle", 9}, {"final", 17}, {"last_final", 18}};
    for (const auto& [state, occasion] : years) {
        // Year 9 is played even if "middle" isn't wanted, because the "refused" picture is taken
        // in it too.
        if (!stage.IsWanted(state) && occasion != 9) continue;
        OpenYear(stage, occasion).OpenScreen("screens/stocks_online");
        stage.Hand.Wait(1);
        stage.Save(state);
        if (occasion != 9) continue;
        // Takes the place of the request to the server and fails at once, so the submission below
        // ends in an error without any network.
        MultiplayerCampaign::Instance()->StockAuctionOffer = [](int, int) {
            return Engine::Promise<>::Rejected(Engine::HttpError("no answer", {}));
        };
        stage.Hand.Click("allInButton");
        stage.Hand.Click("submissionButton");
        stage.Hand.Wait(0.5f);
        stage.Save("refused");
        stage.ClosePopups();
    }
}

PICTURES(land_online) {
    OpenYear(stage, 2).OpenScreen("screens/land_auction_online");
    stage.Hand.Wait(2);
    stage.Save("first");
    stage.Hand.Click("scroll/nextButton");
    stage.Hand.Step(2);
    stage.Save("circles");
    auto& auction = dynamic_cast<LandAuction&>(OpenYear(stage, 9).OpenScreen("screens/land_auction_online"));
    stage.Hand.Wait(2);
    stage.Save("welcome");
    stage.Hand.Click("scroll/startButton");
    stage.Hand.Wait(2);
    int chosen = 0;
    for (const auto& marker : auction.map->GetEstates()) {
        // Skips estates that are not on offer and stops choosing after four. The picture after the
        // second shows a half-finished choice.
        if (!marker->openSpot->GetNode().IsActiveInScene() || chosen == 4) continue;
        stage.Hand.Click(marker->GetNode().GetPixelPosition());
        stage.Hand.Step(2);
        if (++chosen == 2) stage.Save("choosing");
    }
    for (int i = 0; i < 3; ++i) stage.Hand.Click("increaseButton");
    stage.Hand.Step(2);
    stage.Save("complete");
}

// The tenants' cards with all kinds of pending actions.
PICTURES(town_online) {
    stage.Clear();
    Gallery::OnlineCampaign game(9);
    // By default, the others have bid in year 9 and played the level of year 8. Seat 1 now lacks
    // both bids of this year, and below, seat 3 lacks the level of year 8.
    game.Status(1).LatestLandOccasion = game.Status(1).LatestStockOccasion = 8;
    game.Status(3).LatestLevelPlayedOccasion = 7;
    game.Open();
    stage.Hand.Wait(4);
    stage.Save("waiting");
    Engine::Node& sign = stage.App.GetOverlay().GetRoot().AddTemplate("widgets/waiting_sign");
    auto& server = *MultiplayerManager::Instance();
    // Imitates a request that is still running: the count goes up first, and then the event tells
    // the listeners. Both the count and the sign must be taken back afterwards, or the wait would
    // show in the later pictures.
    ++server.SpinnerRequestCount;
    server.RequestStarted.Raise(server, {});
    stage.Hand.Wait(5);
    stage.Save("buying");
    --server.SpinnerRequestCount;
    sign.Destroy();
    stage.Hand.Click("leave");
    stage.Hand.Wait(0.5f);
    stage.Save("pause");
    stage.Hand.Click("saveAndQuit");
    stage.Hand.Wait(2);
    stage.Save("leaving");
    // Returns to the game, because the next picture needs the pause menu again, this time for its
    // other way out.
    stage.Hand.Click("toGameButton");
    stage.Hand.Step(2);
    stage.Hand.Click("leave");
    stage.Hand.Step(2);
    stage.Hand.Click("leaveGame");
    stage.Hand.Wait(0.5f);
    stage.Save("giving_up");
    stage.ClosePopups();
    Gallery::OnlineCampaign first(1);
    // A user ID of -1 without IsBot makes this a free seat, while seat 2 has -1 with IsBot and is
    // an AI. The ID is kept in two lists, so both must change.
    first.Info(3).UserID = first.Status(3).UserID = -1;
    first.Open();
    stage.Hand.Wait(5);
    stage.Save("free_seat");
}

PICTURES(recap_stocks) {
    OpenRecap(stage, 9, RecapPage::Stocks);
    stage.Hand.Wait(1.1f);
    stage.Save("intro");
    // The waits add up: this picture is taken 4.6 seconds after the recap opened, and the next one
    // at 24.6 seconds.
    stage.Hand.Wait(3.5f);
    stage.Save("counting");
    stage.Hand.Wait(20);
    stage.Save("sold");
}

PICTURES(recap_level) {
    OpenRecap(stage, 3, RecapPage::Level);
    stage.Hand.Wait(3.7f);
    stage.Save("dropping");
    stage.Hand.Wait(8);
    stage.Save("done");
    // Pointing at the upgrade is enough to show the purchase, so there is no click.
    stage.Hand.Move(stage.Hand.FindVisibleCentre("upgradeImage"));
    stage.Hand.Wait(0.5f);
    stage.Save("purchase");
}

PICTURES(recap_land) {
    OpenRecap(stage, 9, RecapPage::Land);
    stage.Hand.Wait(5);
    stage.Save("walking");
    stage.Hand.Wait(8);
    stage.Save("done");
}

// News about the game itself and about the player's rank.
PICTURES(news_online) {
    const auto open = [&](const char* state, int occasion, auto change) {
        stage.Clear();
        Gallery::OnlineCampaign game(occasion);
        // Levels the shares that the made-up recaps have handed out. It must come before `change`,
        // which gives single players other numbers.
        for (int seat = 0; seat < Gallery::OnlineCampaign::Seats; ++seat) game.Info(seat).Stocks = 10;
        game.Campaigns.CampaignSave->MultiplayerData->OccasionRecapSeen = occasion;
        change(game);
        game.Open();
        stage.Hand.Wait(6);
        stage.Save(state);
    };
    using Game = Gallery::OnlineCampaign;
    const auto knockOut = [](Game& game, int seat, int occasion) {
        game.Info(seat).KnockoutOccasion = game.Status(seat).KnockoutOccasion = occasion;
    };
    // The human on seat 1, user 8, has left and an AI plays on. OldUserID keeps the link to the
    // person who was there.
    open("left", 9, [](Game& game) {
        game.Info(1).UserID = game.Status(1).UserID = -1;
        game.Info(1).IsBot = game.Status(1).IsBot = true;
        game.Info(1).OldUserID = 8;
        game.Info(1).LeaveReason = Gushmere::Multiplayer::LeaveReason::Left;
    });
    open("match_point", 9, [](Game& game) { game.Info(3).Stocks = 45; });
    open("out", 18, [&](Game& game) { knockOut(game, 0, 18); });
    open("lost", 18, [&](Game& game) {
        // With seats 0 to 2 out, seat 3 is the only one still in the game. Seat 0 is the player.
        for (const int seat : {0, 1, 2}) knockOut(game, seat, 18);
        game.Info(3).Stocks = 63;
    });
    open("calm", 9, [](Game&) {});
    MainStreet& street = MainStreet::Of(*stage.App.FindScene(SceneSwitcher::TownSceneName));
    // Drops the news that is still queued, so no panel comes up over the profile menu.
    street.guyManager->EmptyQueueAndClosePanel();
    // The ID and name are those that OnlineCampaign gives to the user on seat 1.
    street.GetScene().Find("online")->Require<MultiplayerStreet>().ShowProfileMenu(8, "Bo");
    stage.Hand.Wait(1);
    stage.ClosePopups();
    stage.Save("profile");
}
