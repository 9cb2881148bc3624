#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/town/offers/PlayWagon.hpp"
#include "client/town/street/TownPauseMenu.hpp"
#include "tests/client/screens/AuctionGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("In the first year everybody introduces themselves and gets free land") {
    AuctionGame game;
    game.OpenAuction();
    game.Hand.Type(Engine::Key::Escape);  // opens the pause menu, since there is no land to return to yet
    game.Hand.Step(2);
    CHECK(game.Street().pauseMenu->GetNode().IsActive());
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step(2);
    CHECK_FALSE(game.Street().pauseMenu->GetNode().IsActive());
    game.Hand.Type(Engine::Key::Return);  // the Return key answers the question, as in all dialogs
    game.Hand.Wait(1);
    game.Click("pauseButton");  // also works while somebody speaks
    CHECK(game.Street().pauseMenu->GetNode().IsActive());
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Wait(1);
    for (size_t i = 1; i < game.Data().Tenants.size(); ++i) game.Click("guyPanel/okButton");
    game.Hand.Wait(1);
    const Engine::PixelPoint button = game.Hand.FindVisibleCentre("continueButton");
    for (int i = 0; i < 2; ++i) {  // a double click must not hide the new land
        game.Hand.Press(button);
        game.Hand.Release(button);
        game.Hand.Wait(0.2f);
    }
    REQUIRE(game.Screen);
    game.Hand.Wait(1);
    const int money = game.Player().Money();
    for (const auto& tenant : game.Data().Tenants) CHECK(tenant.HasEstate());
    CHECK(game.Player().Money() == money);
    game.Return();
    CHECK_FALSE(game.Screen);
    CHECK(game.TakeLines("") == 0);
}

TEST_CASE("Later land is paid for and saved before the hammer falls") {
    for (const char* campaign : {"gushmere", "vantrel", "underground"}) {
        CAPTURE(campaign);
        AuctionGame game(campaign);
        game.BeginYear(4, 60000);
        game.OpenAuction();
        game.Click("startButton");
        CHECK(game.BidUntilItEnds() > 0);
        const auto* land = game.Player().GetCurrentEstate(game.Data());
        REQUIRE(land);
        CHECK(land->Price >= game.Data().Campaign->LandAuctionConfig.BidStart);
        CHECK(game.Player().Money() == 60000 - land->Price);
        auto saved = SavefileHelper::Instance()->LoadCampaign("mine");
        REQUIRE(saved);
        CHECK(saved->CampaignData->ActivePlayer().CurrentEstateID == land->ID);
        CHECK(saved->CampaignData->ActivePlayer().Money() == 60000 - land->Price);
        game.Hand.Wait(2);
        // The displayed money is only reduced by the price of the land, because tenants buy upgrades later in the year.
        for (const Bidder* one : game.Screen->GetNode().GetAllBelow<Bidder>()) {
            const int price = one->GetTenant()->GetCurrentEstate(game.Data())->Price;
            CHECK(one->money->Text == FormatMoney(60000 - price));
        }
        for (int i = 0; i < 2; ++i) {  // closing the scroll, even twice, must not close the auction
            game.Click("scroll/tab");
            REQUIRE(game.Screen);
        }
        game.Click("returnButton");
        CHECK_FALSE(game.Screen);
        CHECK(game.TakeLines("") == 0);
    }
}

// The auction is interrupted by the menu, the window's close button or a power failure.
TEST_CASE("An interrupted auction continues with all its bids, and nobody bids twice") {
    for (const int bidsBefore : {1, 2, 3}) {
        CAPTURE(bidsBefore);
        AuctionGame game;
        game.BeginYear(4, 60000);
        game.OpenAuction();
        game.Click("startButton");
        const auto bids = [&] {
            const auto& bidding = game.Campaigns.CampaignSave->LandBidding;
            return bidding ? bidding->Estates : std::vector<int32_t>{};
        };
        const auto standing = [&] {
            std::vector<int> prices;
            for (const auto& estate : game.Data().Estates) prices.push_back(estate.Played() ? 0 : estate.Price);
            return prices;
        };
        const auto bidOnce = [&] {
            if (game.IsShown("confirmationPopup/yesButton")) return game.Click("confirmationPopup/yesButton");
            if (game.Screen->pawns.at(&game.Player())->pointer->IsActive()) game.ClickEstate(game.FindFreeEstate());
        };
        for (int i = 0; i < 400 && bids().size() < static_cast<size_t>(bidsBefore); ++i) {
            bidOnce();
            game.Hand.Step(5);
        }
        const std::vector<int32_t> made = bids();
        const std::vector<int> prices = standing();
        REQUIRE(made.size() >= static_cast<size_t>(bidsBefore));
        game.App.FindScene("town")->Close();
        game.Hand.Step(2);
        game.Campaigns.CampaignSave.reset();  // removes the campaign from memory, so that only the saved file remains
        REQUIRE(game.Campaigns.LoadCampaign("mine"));
        game.OpenTown();
        game.Screen = game.Street().GetNode().GetScene().GetRoot().GetAllBelow<LandAuction>().front();
        CHECK(bids() == made);
        CHECK(standing() == prices);
        CHECK_FALSE(game.IsShown("leaveButton"));
        game.BidUntilItEnds();
        REQUIRE(game.Player().HasEstate());
        CHECK(game.Player().Money() == 60000 - game.Player().GetCurrentEstate(game.Data())->Price);
        CHECK_FALSE(game.Campaigns.CampaignSave->LandBidding);
        CHECK(game.TakeLines("") == 0);
    }
}

TEST_CASE("The player is only asked when it is their turn, and leaves the auction by declining") {
    AuctionGame game;
    game.BeginYear(4, 60000);
    game.Player().SetMoney(70000);  // makes the player bid last, because the poorest tenant begins
    game.OpenAuction();
    game.Click("startButton");
    game.Hand.Step(2);
    int refused = 0;
    for (int i = 0; i < 60 && !game.IsShown("confirmationPopup/yesButton"); ++i) {
        game.ClickEstate(game.FindFreeEstate());
        refused += !game.IsShown("confirmationPopup/yesButton");
        game.Hand.Wait(0.3f);
    }
    CHECK(refused > 1);
    const auto& pawn = game.Screen->pawns.at(&game.Player())->GetNode();
    const Engine::Vec2 first = pawn.GetPosition();
    const auto isOther = [&](const Campaign::Estate& land) {
        constexpr float Apart = 30;
        const Engine::Node& spot = game.Screen->map->Find(land)->GetNode();
        const Engine::Vec2 at = game.Screen->pawnContainer->FromPixels(spot.GetPixelPosition());
        return !land.Played() && land.Province == game.Data().CurrentProvince() && Engine::Distance(at, first) > Apart;
    };
    // The confirmation popup must move to the land that was clicked last.
    game.ClickEstate(*std::ranges::find_if(game.Data().Estates, isOther));
    CHECK(game.IsShown("confirmationPopup/yesButton"));
    game.Hand.Wait(2);
    const Engine::Vec2 asked = pawn.GetPosition(), question = game.Screen->confirmationPanel->GetPosition();
    CHECK(Engine::Distance(asked, first) > 30);
    game.Click("confirmationPopup/noButton");
    CHECK(Engine::Distance(asked, pawn.GetPosition()) > 50);
    CHECK_FALSE(game.Player().HasEstate());
    game.ClickEstate(*std::ranges::find_if(game.Data().Estates, isOther));
    // The confirmation popup must stay in place, so that the player can answer immediately.
    CHECK(game.Screen->confirmationPanel->GetPosition() == question);
    game.Click("confirmationPopup/noButton");
    CHECK(game.BidUntilItEnds() == 1);  // the rivals waited for the player
}

TEST_CASE("Land that the player clicks while rivals are bidding is offered on the player's turn") {
    AuctionGame game;
    Settings::LandAuctionConfirmation.Set(false);  // the game must ask nevertheless, because the price may have changed
    game.BeginYear(4, 60000);
    game.Player().SetMoney(70000);  // makes the player bid last, because the poorest tenant begins
    game.OpenAuction();
    game.Click("startButton");
    const auto lands = [&](const Campaign::Estate& land) {
        return !land.Played() && land.Province == game.Data().CurrentProvince();
    };
    const auto wanted = std::ranges::find_if(game.Data().Estates.rbegin(), game.Data().Estates.rend(), lands);
    REQUIRE_FALSE(game.Screen->pawns.at(&game.Player())->pointer->IsActive());
    game.ClickEstate(*wanted);
    CHECK_FALSE(game.IsShown("confirmationPopup/yesButton"));
    game.Hand.Wait(8);
    game.Click("confirmationPopup/yesButton");
    game.BidUntilItEnds();
    CHECK(game.Player().GetCurrentEstate(game.Data()) == &*wanted);
}

TEST_CASE("An outbid player is told by whom; pawns of rival bidders stand beside each other") {
    AuctionGame game;
    game.BeginYear(4, 60000);
    game.Player().SetMoney(50000);  // makes the player bid first, because the poorest tenant begins
    game.OpenAuction();
    game.Click("startButton");
    game.Hand.Wait(2);
    Campaign::Estate& land = game.FindFreeEstate();
    game.ClickEstate(land);
    game.Click("confirmationPopup/yesButton");
    // Makes a rival outbid the player. This would otherwise depend on chance, because rivals choose their land at
    // random.
    auto& rival = game.Data().Tenants.at(1);
    game.Screen->OnBidMade({&game.Player(), rival, land, land.Price});
    game.Hand.Wait(2);
    const auto& pawns = game.Screen->pawns;
    CHECK(Engine::Distance(pawns.at(&rival)->GetNode().GetPosition(),
                           pawns.at(&game.Player())->GetNode().GetPosition()) > 60);
}

TEST_CASE("An outbid player is told by whom and with how much, whatever others have offered since") {
    AuctionGame game;
    game.BeginYear(4, 60000);
    game.Player().SetMoney(70000);  // makes the player bid last, because the poorest tenant begins
    game.OpenAuction();
    game.Click("startButton");
    Campaign::Estate& land = game.FindFreeEstate();
    auto &first = game.Data().Tenants.at(1), &second = game.Data().Tenants.at(2);
    game.Screen->OnBidMade({&game.Player(), first, land, 3000});
    game.Screen->OnBidMade({&first, second, land, 4000});
    game.Hand.Wait(8);
    const std::string name = Localization::GetString("guy_name_short_" + first.Name);
    CHECK(game.Screen->status->Text ==
          Localization::GetString("auction_outbid", {"tenant", name, "price", FormatPrice(3000)}));
}

TEST_CASE("One click skips the rivals' bids") {
    const auto wait = [](bool presses) {
        AuctionGame game;
        game.BeginYear(4, 60000);
        game.Player().SetMoney(70000);
        game.OpenAuction();
        game.Click("startButton");
        int steps = 0;
        for (; !game.Screen->pawns.at(&game.Player())->pointer->IsActive(); ++steps) {
            if (presses && steps == 0) game.Hand.Click(game.Screen->GetNode().GetPixelPosition());
            game.Hand.Step();
        }
        return steps;
    };
    CHECK(wait(true) < wait(false) / 2);
}

TEST_CASE("A player who can't pay the next bid is told so") {
    for (const bool isAsked : {true, false}) {
        AuctionGame game;
        Settings::LandAuctionConfirmation.Set(isAsked);
        game.BeginYear(4, 60000);
        game.Player().SetMoney(2500);  // the poorest tenant bids first
        auto& dear = game.FindFreeEstate();
        game.OpenAuction();
        game.Click("startButton");
        game.Hand.Wait(2);
        dear.Price = 5000;
        game.ClickEstate(dear);
        CHECK(game.IsShown("confirmationPopup/noButton"));
        CHECK_FALSE(game.IsShown("confirmationPopup/yesButton"));
        game.Click("confirmationPopup/noButton");
        dear.Price = 0;
        game.ClickEstate(dear);
        CHECK(game.IsShown("confirmationPopup/yesButton") == isAsked);
    }
}

TEST_CASE("Unsold land of earlier provinces is still for sale") {
    AuctionGame game;
    game.BeginYear(game.Data().GetStartingOccasionForArea(1) + 1, 60000);
    game.Player().SetMoney(59000);  // makes the player bid first, because the poorest tenant begins
    LandAuction& auction = game.OpenAuction();
    game.Click("startButton");
    game.Hand.Wait(2);
    const Engine::Node& view = *auction.map->view;
    const auto isOld = [&](const Campaign::Estate& estate) {
        const auto at = auction.map->Find(estate)->GetNode().GetPixelPosition();
        return estate.Province == "fertile" && view.GetRect().Contains(view.FromPixels(at));
    };
    const auto old = std::ranges::find_if(game.Data().Estates, isOld);
    REQUIRE(old != game.Data().Estates.end());
    game.ClickEstate(*old);
    game.Click("confirmationPopup/yesButton");
    CHECK(old->Price == game.Data().Campaign->LandAuctionConfig.BidStart);
    game.BidUntilItEnds();
    CHECK(game.Player().GetCurrentEstate(game.Data()) == &*old);
}

TEST_CASE("A player who can't pay the first bid keeps the money and returns to town") {
    AuctionGame game;
    game.BeginYear(4, 60000);
    game.Player().SetMoney(game.Data().Campaign->LandAuctionConfig.BidStart - 1);
    game.Player().LastEstateID = 5;
    game.OpenAuction();
    game.Click("startButton");
    game.Hand.Wait(1);
    game.Click("returnButton");
    CHECK_FALSE(game.Screen);
    CHECK(game.Player().LastEstateID == 5);
}

TEST_CASE("The second year's help leads into the auction; before that, Escape closes it") {
    AuctionGame game;
    Settings::ShowTutorials.Set(true);
    game.BeginYear(2, 60000);
    game.OpenAuction();
    game.Click("startButton");
    CHECK(game.Screen->helpActive == 1);
    game.Hand.Wait(1);
    game.Click("nextButton");
    game.Click("prevButton");
    game.Click("nextButton");
    game.Click("continueButton");
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Wait(1);
    REQUIRE(game.Screen);
    REQUIRE(game.Street().pauseMenu->GetNode().IsActive());
    const auto countSold = [&] {
        return std::ranges::count_if(game.Data().Estates, [](const auto& estate) { return estate.Price > 0; });
    };
    const auto sold = countSold();
    game.Hand.Wait(8);
    CHECK(countSold() == sold);  // the rivals wait while the pause menu is open
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step(2);
    CHECK(game.BidUntilItEnds() > 0);
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Wait(1);
    CHECK_FALSE(game.Screen);
}

TEST_CASE("The mayor repeats an open question after the help, and only its later pages lead into an auction") {
    for (const int year : {1, 3}) {
        CAPTURE(year);
        AuctionGame game;
        game.BeginYear(year, 60000);
        game.Player().LastEstateID = 0;  // the tenants know each other
        game.OpenAuction();
        const std::string answer = year == 1 ? "scroll/continueButton" : "scroll/startButton";
        const std::string question = game.Screen->scroll->text->Text;
        const auto closeHelp = [&](bool hasReadOn) {
            game.Screen->OpenScroll();
            game.Hand.Wait(1);
            if (hasReadOn) game.Click("nextButton");
            CHECK(game.Screen->scroll->text->Text != question);
            game.Click("scroll/tab");
            return game.Screen->scroll->text->Text == question && game.IsShown(answer.c_str());
        };
        CHECK(closeHelp(false));
        CHECK(closeHelp(true) == (year == 1));
        CHECK(game.IsShown("leaveButton") == (year == 1));  // hidden during the auction
        CHECK_FALSE(game.Player().HasEstate());
    }
}

TEST_CASE("A click on the map starts the auction, but isn't a bid yet") {
    AuctionGame game;
    game.BeginYear(4, 60000);
    game.Player().SetMoney(50000);  // makes the player bid first, because the poorest tenant begins
    game.OpenAuction();
    game.ClickEstate(game.FindFreeEstate());
    game.Hand.Wait(3);
    CHECK(game.Screen->pawns.at(&game.Player())->pointer->IsActive());
    CHECK_FALSE(game.IsShown("confirmationPopup/yesButton"));
}

TEST_CASE("The text about the land follows the pointer, and stays on the screen") {
    AuctionGame game;
    game.BeginYear(4, 60000);
    game.OpenAuction();
    game.Click("startButton");
    game.Hand.Wait(2);
    const auto& map = *game.Screen->map;
    const Engine::Node& text = game.Screen->cursorText->GetNode();
    int later = 0;
    for (const auto& marker : map.GetEstates()) {
        const Engine::PixelPoint at = marker->GetNode().GetPixelPosition();
        if (!map.view->GetRect().Grown(-40).Contains(map.view->FromPixels(at))) continue;
        game.Hand.Move(at);
        game.Hand.Step(2);
        const Engine::Rect& page = game.Screen->GetNode().GetRect();
        const Engine::Vec2 middle = game.Screen->GetNode().FromPixels(text.GetPixelPosition());
        CHECK(page.Grown(1).Contains(middle + text.GetSize() / 2));
        const bool isLater = game.Data().Campaign->ProvinceOrder(marker->GetEstate()->Province) > 0;
        later += isLater;
        if (marker->GetEstate()->IsStartingEstate.value_or(false)) continue;
        CHECK(game.IsShown("cursorText"));
        CHECK((game.Screen->cursorText->Text == Localization::GetString("auction_estate_wrong_province")) == isLater);
    }
    CHECK(later > 0);
}

TEST_CASE("The winner gets an island and goes there next") {
    AuctionGame game;
    game.BeginYear(game.Data().Campaign->GetMaxOccasions() + 1, 5000);
    game.Player().Stocks = 51;
    game.OpenTown();
    REQUIRE(TownState::Now()->IsDue(Due::Land));
    CHECK_FALSE(AllowedStart(*TownState::Now()).MayStart);
    game.OpenAuction();
    game.Click("startButton");
    game.Hand.Wait(2);
    CHECK_FALSE(game.IsShown("startButton"));
    game.Return();
    CHECK_FALSE(game.Screen);
    CHECK_FALSE(TownState::Now()->IsDue(Due::Land));
    CHECK(AllowedStart(*TownState::Now()).MayStart);
    CHECK(game.Player().Money() == 5000);
    CHECK(game.TakeLines("") == 0);
}

TEST_CASE("No question covers the land that is for sale") {
    for (const char* campaign : {"gushmere", "vantrel", "underground"}) {
        CAPTURE(campaign);
        AuctionGame game(campaign);
        Settings::ShowTutorials.Set(true);
        game.BeginYear(2, 60000);
        game.OpenAuction();
        game.Click("startButton");
        game.Hand.Wait(2);
        const auto findLand = [&] {
            std::vector<Engine::PixelPoint> places;
            for (const auto& marker : game.Screen->map->GetEstates()) {
                if (marker->GetEstate()->Province == game.Data().CurrentProvince())
                    places.push_back(marker->GetNode().GetPixelPosition());
            }
            return places;
        };
        game.Click("nextButton");
        game.Click("continueButton");
        for (int i = 0; i < 60 && !game.IsShown("confirmationPopup/yesButton"); ++i) {
            game.ClickEstate(game.FindFreeEstate());
            game.Hand.Wait(0.5f);
        }
        REQUIRE(game.IsShown("confirmationPopup/yesButton"));
        const Engine::Node& question = *game.Screen->confirmationPanel;
        for (const Engine::PixelPoint land : findLand()) {
            CHECK_FALSE(question.GetRect().Contains(question.FromPixels(land)));
        }
    }
}
