/*
 * Checks the town of an online campaign, mostly in the running street: an OnlineGame opens the
 * town, its Hand clicks and lets time pass, and then cards, panels, screens and scenes are
 * inspected. The progress of rivals is simulated by writing to their Info and Status entries or to
 * the recaps. Where the campaign's data has to follow such a change, UpdateOccasionData is called,
 * and where the open street has to follow, the Changed event is raised. Server answers are
 * prepared by path before the action that requests them, and TimesAsked counts the requests.
 */
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/town/OnlineSeats.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/offers/PlayWagon.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/DiaDoek.hpp"
#include "client/town/street/TownPauseMenu.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "core/records/Json.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/RichText.hpp"
#include "tests/client/OnlineGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A rival's card shows what others are waiting for") {
    // Level, Land and Stocks are the latest years in which the rival has played and made the two
    // bids. The game is in year 9, so 8 means that this year's part is still missing. A Knockout
    // of 0 means still in the game, and a User of -1 a free seat.
    struct Case {
        const char* Name;
        bool HasLand;  // whether the player has bought land, which ends the year's auctions
        int Level, Land, Stocks, Knockout, User;
        SeatStatus Expected;
    };
    // The same rival can be finished or playing, depending on the player. With a level of 8 and
    // bids of 9, it has done its part as long as the player has no land. As soon as the player has
    // some, it is the rival's level that is waited for.
    const std::vector<Case> cases{
        {"owes both bids", false, 8, 8, 8, 0, 8, {.LandAuctionRequired = true, .StockAuctionRequired = true}},
        {"owes the bid for shares", false, 8, 9, 8, 0, 8, {.StockAuctionRequired = true}},
        {"has made both bids", false, 8, 9, 9, 0, 8, {.Finished = true}},
        {"still plays last year's level", false, 7, 8, 8, 0, 8, {.PlayingLevel = true}},
        {"plays this year's level, like the player", true, 8, 9, 9, 0, 8, {.PlayingLevel = true}},
        {"has played this year's level",
         true,
         9,
         9,
         9,
         0,
         8,
         {.LandAuctionRequired = true, .StockAuctionRequired = true}},
        {"was eliminated", false, 5, 5, 5, 6, 8, {.Finished = true}},
        {"a free seat", false, 8, 9, 9, 0, -1, {}},
    };
    for (const Case& one : cases) {
        CAPTURE(one.Name);
        OnlineGame game(9);
        game.Campaign.Online.UpdateOccasionData(game.Campaign.Data());
        game.Player().CurrentEstateID = one.HasLand ? 20 : -1;
        auto& seat = game.Campaign.Status(1);
        seat.LatestLevelPlayedOccasion = one.Level;
        seat.LatestLandOccasion = one.Land;
        seat.LatestStockOccasion = one.Stocks;
        seat.KnockoutOccasion = one.Knockout;
        seat.UserID = one.User;
        const auto look = [&](int id) { return GetSeatStatus(game.Campaign.Online, game.Campaign.Data(), id); };
        CHECK((look(seat.PlayerID) == one.Expected));
        // Seat 2 belongs to an AI, which is reported as such whatever the case sets for seat 1.
        CHECK((look(game.Campaign.Status(2).PlayerID) == SeatStatus{.IsBot = true}));
        // With 51 of the 100 shares a tenant has the majority, and nobody has to be waited for any
        // more. That's why each case ends as finished, even the free seat.
        game.Campaign.Data().Tenants[3].Stocks = 51;
        CHECK((look(seat.PlayerID) == SeatStatus{.Finished = true}));
    }
}

TEST_CASE("All buttons in town have texts, also those of past years online") {
    OnlineGame game(2);
    // The town hall can only offer an overview of past years if there is a recap. The flag hasPast
    // proves that such a ticket was among those checked.
    CampaignManager::Instance()->CampaignSave->MultiplayerData->OccasionRecaps.emplace_back();
    game.OpenTown();
    bool hasPast = false;
    for (const Campaign::TownBuilding& building : Campaign::TownBuildings) {
        for (const TicketInfo& ticket : BuildingOffers::Of(building.Type).GetTickets(*TownState::Now())) {
            CAPTURE(ticket.Label);
            hasPast |= ticket.Action == TicketAction::OpenOverview;
            // A ticket needs a text for its confirmation, unless it acts at once or does nothing.
            CHECK((!ticket.ConfirmText.empty() || ticket.ActsImmediately || ticket.Action == TicketAction::None));
        }
    }
    CHECK(hasPast);
}

TEST_CASE("The waiting sign disappears if the player leaves while a slow server is asked for the land") {
    OnlineGame game(2);
    game.OpenTown();
    game.Hand.Wait(1);
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    // Holds the answer back until IsLate is cleared below, so that the request is still pending
    // when the scene changes.
    auto& answer = game.Server["/campaign"] = {.IsLate = true};
    TownEvents& events = TownEvents::Of(*game.App.FindScene("town"));
    events.Raise(events.StartCampaignLevel);
    game.Hand.Wait(1);
    CHECK(server.SpinnerRequestCount > 0);
    SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
    game.Hand.Wait(1);
    // The answer now arrives for a town that is gone. The count must return to 0 nevertheless,
    // because a request that isn't taken back would keep the sign on the screen.
    answer.IsLate = false;
    game.Hand.Wait(1);
    CHECK(server.SpinnerRequestCount == 0);
}

TEST_CASE("A rival's card tells the year of the money, because later purchases aren't known yet") {
    // The year is the last of the tip's values, so a value added behind it would break this.
    const auto getYear = [](OnlineGame& game) {
        return game.Street().cards->GetCard(1).card->GetNode().Require<ButtonTip>().Values.back();
    };
    // Both games are in year 2. As long as the auctions run, the rival's money is that of 1901,
    // and once they have ended, that of 1902.
    for (const bool isTold : {false, true}) {
        OnlineGame game(2);
        if (isTold) game.Campaign.EndAuctions();
        game.OpenTown();
        game.Hand.Wait(1);
        CHECK(getYear(game) == (isTold ? "1902" : "1901"));
    }
    OnlineGame later(3);
    later.OpenTown();
    later.Hand.Wait(1);
    CHECK(getYear(later) == "1902");
}

TEST_CASE("An online player without a name can be identified among the others") {
    OnlineGame game(2);
    game.OpenTown();
    // This is a reference to the label's live text, so the last check sees the new name without
    // fetching the card again.
    const auto& name = game.Street().cards->GetCard(0).nameText->Text;
    CHECK_FALSE(name.ends_with("(you)"));
    MultiplayerManager::Instance()->Session.Username = "";
    game.Hand.Step(2);
    CHECK(name.ends_with("(you)"));
}

TEST_CASE("An eliminated player's possessions stay visible, also after a restart") {
    OnlineGame game(9);
    const int out = game.Campaign.Info(3).PlayerID;
    int last = 0;
    // Makes year 4 the last one in which the player appears: its balance is remembered, and the
    // player's entries of later years are removed.
    for (auto& year : game.Campaign.Recaps()) {
        for (const auto& own : year.PlayerRecaps) {
            if (own.PlayerID == out && year.Occasion == 4) last = own.NewBalance;
        }
        std::erase_if(year.PlayerRecaps, [&](const auto& own) { return own.PlayerID == out && year.Occasion > 4; });
    }
    // The update has to go back to year 4 for the balance, because the newer recaps have no entry
    // for this player.
    game.Campaign.Online.UpdateOccasionData(game.Campaign.Data());
    // A balance of 0 could also mean that nothing was found, and would make the next check
    // worthless.
    CHECK(last != 0);
    CHECK(game.Campaign.Data().Tenants[3].Money() == last);
}

TEST_CASE(
    "A leaving player is told what is left to do, and loses the seat in a public game's first year, but not to AIs") {
    using Multiplayer::Models::QueueType;
    // Asks means that the town stays open with a question first, and Kicks that the server is told
    // to take the player out of the game. IsAlone says that no other people are in the game.
    struct Case {
        int Occasion;
        QueueType Queue;
        bool HasBid, Forced, Asks, Kicks, IsAlone = false;
    };
    // In year 1, a regular game with other people asks and costs the seat, even if leaving is
    // forced, while a private one only asks. In year 9 the seat is kept, and the question comes
    // only if a bid is missing and leaving isn't forced.
    for (const auto& [occasion, queue, hasBid, forced, asks, kicks, isAlone] :
         {Case{1, QueueType::Regular, false, false, true, true}, Case{1, QueueType::Regular, false, true, true, true},
          Case{1, QueueType::Private, false, false, true, false},
          Case{1, QueueType::Regular, false, false, false, false, true},
          Case{1, QueueType::Private, false, false, false, false, true},
          Case{9, QueueType::Regular, false, false, true, false},
          Case{9, QueueType::Regular, false, true, false, false},
          Case{9, QueueType::Regular, true, false, false, false}}) {
        CAPTURE(occasion);
        CAPTURE(forced);
        CAPTURE(hasBid);
        OnlineGame game(occasion);
        game.Campaign.Online.QueueType = queue;
        if (hasBid) game.Campaign.Status(0).LatestLandOccasion = game.Campaign.Status(0).LatestStockOccasion = occasion;
        // Seat 2 is an AI anyway. For a player who is alone, seats 1 and 3 become AIs in the
        // regular game but free seats in the private one, so that both kinds are covered.
        for (const int seat : {1, 3}) {  // free seats don't wait for anybody, either
            game.Campaign.Status(seat).IsBot = isAlone && queue == QueueType::Regular;
            if (isAlone) game.Campaign.Status(seat).UserID = -1;
        }
        auto& leaving = game.Server["/matchmaking/12/leave"] = {.Body = "{}"};
        game.OpenTown();
        game.Hand.Click("leave");
        game.Hand.Step(2);
        auto& menu = game.App.FindScene("town")->Find("canvas/pauseMenu")->Require<TownPauseMenu>();
        CHECK(menu.closeGame->GetNode().IsActive() == kicks);
        // Exactly one of the two buttons is visible, depending on whether leaving costs the seat.
        CHECK(menu.leaveGame->GetNode().IsActive() != kicks);
        menu.BackToMenu(forced);
        game.Hand.Wait(1);
        CHECK((game.App.FindScene("town") != nullptr) == asks);
        if (asks) {
            // The button is locked at first and can be pressed only after a while, hence the wait
            // before the click.
            CHECK_FALSE(game.Hand.Find("toMenuButton").Require<Engine::Button>().Interactable);
            game.Hand.Wait(5);
            game.Hand.Click("toMenuButton");
            game.Hand.Wait(1);
            CHECK_FALSE(game.App.FindScene("town"));
        }
        // The bool counts as 0 or 1: there must be one request if the seat is lost, and none
        // otherwise.
        CHECK(leaving.TimesAsked == kicks);
    }
}

TEST_CASE("Purchases that failed offline can be repeated when the server is reachable") {
    OnlineGame game(9);
    auto& buying = game.Server["/campaign/12/buyupgrade"] = {.Status = 500};
    // Loading the year's data is rejected as well, so that no answer can repair the state after
    // the failed purchase.
    game.Campaign.Online.GetOccasionData = [] {
        return Engine::Promise<Multiplayer::Models::OccasionData>::Rejected(std::runtime_error("away"));
    };
    game.OpenTown();
    game.Hand.Wait(1);
    const auto isOffered = [&] { return game.Street().panel->diaDoek->buyButton->GetNode().IsActiveInScene(); };
    for (int press = 1; press <= 2; ++press) {
        // Clicks until the panel shows the factory, whatever state the previous round has left it
        // in. The limit of 20 turns a panel that never opens into a failure instead of an endless
        // loop.
        for (int second = 0; second < 20 && !game.Street().panel->IsShowing(BuildingType::FACTORY); ++second) {
            game.Street().BuildingClicked(BuildingType::FACTORY);
            game.Hand.Wait(1);
        }
        if (!isOffered()) game.Hand.Click("panel/tickets/0/button");
        game.Hand.Wait(1);
        REQUIRE(isOffered());
        game.Hand.Click("confirmButton");
        game.Hand.Step(3);
        // Each round must send one more request. If the failed purchase were still treated as
        // running or done, the count would stay at 1.
        CHECK(buying.TimesAsked == press);
        game.Hand.Click("okButton");
        game.Hand.Step(2);
    }
}

TEST_CASE("Of the last two players, the poorer one can still bid for land") {
    OnlineGame game(2);
    // Only the seats 0 and 1 remain in the game.
    game.Campaign.Info(2).KnockoutOccasion = game.Campaign.Info(3).KnockoutOccasion = 1;
    game.Campaign.Online.LastOccasionData->CurrentStocks = 0;
    game.OpenTown();
    game.Campaign.Online.UpdateOccasionData(game.Campaign.Data());
    // The money is set after the update, because the update writes the tenants' money itself.
    game.Player().SetMoney(19'409);
    game.Campaign.Data().Tenants[1].SetMoney(20'000);
    const auto town = TownState::Now();
    REQUIRE(town);
    CHECK(town->IsDue(Due::Land));
    CHECK_FALSE(town->HasLost());
    CHECK_FALSE(town->FindWinner());
    // The same town object is asked again. It must notice the player's own knockout without being
    // created anew.
    game.Campaign.Status(0).KnockoutOccasion = 2;
    CHECK_FALSE(town->IsDue(Due::Land));
}

TEST_CASE("If the last rival goes bankrupt during the player's bid, the player has won and the auction closes") {
    for (const char* auction : {"screens/land_auction_online", "screens/stocks_online"}) {
        CAPTURE(auction);
        OnlineGame game(9);
        game.OpenTown();
        game.Street().OpenScreen(auction);
        game.Hand.Step(3);
        REQUIRE(game.Street().GetOpenScreen());
        // The knockout is stored in both the info and the status of a seat, and the two have to
        // agree. Year 8 is the year before the current one.
        for (int rival = 1; rival < 4; ++rival) {
            game.Campaign.Info(rival).KnockoutOccasion = game.Campaign.Status(rival).KnockoutOccasion = 8;
        }
        auto& events = TownEvents::Of(*game.App.FindScene("town"));
        // Tells the street that the data has changed, whereupon the open auction must close within
        // two steps.
        events.Raise(events.Changed);
        game.Hand.Step(2);
        CHECK_FALSE(game.Street().GetOpenScreen());
        const auto town = TownState::Now();
        CHECK_FALSE(town->IsDue(Due::Land));
        CHECK_FALSE(town->IsDue(Due::Shares));
        CHECK(town->FindWinner() == &game.Player());
    }
}

TEST_CASE("An online town offers nothing that the server doesn't support") {
    // The lambda ends the life of the ClientGame before the first OnlineGame is created.
    const int last = [] {
        const ClientGame rules;
        return CampaignManager::Instance()->FindCampaign("gushmere_mpmap")->GetMaxOccasions();
    }();
    // Covers a regular year and the one after the last, in which the offline town has special
    // rules.
    for (const int occasion : {9, last + 1}) {
        OnlineGame game(occasion);
        game.OpenTown();
        for (const auto building : {BuildingType::SALOON, BuildingType::BANK}) {
            for (const TicketInfo& ticket : BuildingOffers::Of(building).GetTickets(*TownState::Now())) {
                CAPTURE(ticket.Label);
                // Anything else, such as the saloon's use of a diamond in the offline town, must
                // be absent here.
                CHECK((ticket.Action == TicketAction::TakeOffer || ticket.Action == TicketAction::OpenLoan));
            }
        }
    }
}

TEST_CASE("A free seat is an empty chair until a person or an AI takes it") {
    OnlineGame game(1);
    auto& info = game.Campaign.Info(3);
    auto& status = game.Campaign.Status(3);
    info.UserID = status.UserID = -1;
    game.OpenTown();
    game.Hand.Wait(1);
    // Reads the card anew at each call, so that name, money and picture can be compared together
    // before and after the change. Pictures are compared by address.
    const auto look = [&] {
        const auto& card = game.Street().cards->GetCard(3);
        return std::tuple(card.nameText->Text, card.money->GetNode().IsActive(), card.frameImage->Picture);
    };
    const auto* chair = game.App.Resources.GetSprite("portrait/free_seat");
    CHECK(look() == std::tuple(std::string("Free seat"), false, chair));
    // The UserID stays -1, so it is IsBot alone that turns the free seat into an AI's.
    info.IsBot = status.IsBot = true;
    game.Campaign.Online.UpdateOccasionData(game.Campaign.Data());
    auto& events = TownEvents::Of(*game.App.FindScene("town"));
    events.Raise(events.Changed);
    game.Hand.Step(2);
    const auto [name, hasMoney, face] = look();
    CHECK(name == Localization::GetString("guy_name_short_" + info.TenantName));
    CHECK(hasMoney);
    CHECK(face != chair);
}

TEST_CASE("A player who waits for others is told when AIs take the free seats, if the server knows") {
    OnlineGame game(2);
    game.Campaign.Info(3).UserID = game.Campaign.Status(3).UserID = -1;
    // Both bids of year 2 are made, so the player has nothing to do but wait.
    game.Campaign.Status(0).LatestLandOccasion = game.Campaign.Status(0).LatestStockOccasion = 2;
    game.OpenTown();
    const auto say = [] { return AllowedStart(*OnlineTown::Now()).Text; };
    CHECK(say() == Localization::GetString("playwagon_mp_free_seat"));
    // 450 seconds are 7.5 minutes, which the text rounds up to 8. The half minute also leaves room
    // for the time that passes before the check.
    game.Campaign.Online.LastCampaignStatus->SeatsFilled = DateTime::Now().Ticks + 450 * DateTime::TicksPerSecond;
    CHECK(say().find("within 8 minutes") != std::string::npos);
}

TEST_CASE("A friend's new name and face appear together, and the player's own name at once") {
    OnlineGame game(9);
    MultiplayerCampaign& online = game.Campaign.Online;
    game.OpenTown();
    game.Hand.Wait(1);
    const auto nameOf = [&](int seat) { return game.Street().cards->GetCard(seat).nameText->Text; };
    CHECK(nameOf(1) == Engine::PlainText("Bo"));
    std::string nameWithNewFace;
    // Notes the name at the very moment the faces change. If the name arrived later than the face,
    // the old one would be noted here.
    const auto watch = CosmeticsManager::Instance()->Changed.Subscribe(
        [&](auto&, int) { nameWithNewFace = online.GetUserName(game.Campaign.Info(1)); });
    // Changes only the looks in a copy of the last status, so that the answer brings no other
    // news.
    auto status = *online.LastCampaignStatus;
    status.UserLooks = std::vector<Models::CampaignStatus::UserLook>{{8, "Bea", {5, 14}}};
    game.Server["/campaign/12/status"] = {.Body = ToJson(status)};
    // Nothing is clicked here: the game has to fetch the new status by itself during this time.
    game.Hand.Wait(9);
    CHECK(nameWithNewFace == Engine::PlainText("Bea"));
    CHECK(nameOf(1) == Engine::PlainText("Bea"));
    MultiplayerManager::Instance()->ChangeUserName("Adele");
    game.Hand.Step(2);
    CHECK(nameOf(0) == Engine::PlainText("Adele"));
}

TEST_CASE("A player with connection errors is told, and doesn't lose the game") {
    OnlineGame game(9);
    game.Server["/matchmaking/12/leave"] = {.Status = 500};
    game.OpenTown();
    for (const char* button : {"leave", "leaveGame", "okButton"}) {
        game.Hand.Click(button);
        game.Hand.Step(2);
    }
    game.Hand.Wait(1);
    CHECK(game.App.FindScene("town"));
    // Just one popup may be left: the question must be gone, and the error told only once.
    CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size() == 1);
}

TEST_CASE("A game is only given up after a confirmation") {
    OnlineGame game(9);
    auto& leaving = game.Server["/matchmaking/12/leave"] = {.Body = "{}"};
    game.OpenTown();
    // The first round cancels and the second one confirms. The check at the start of the second
    // round proves that cancelling has sent nothing.
    for (const char* answer : {"cancelButton", "okButton"}) {
        CHECK(leaving.TimesAsked == 0);
        game.Hand.Click("leave");
        game.Hand.Step(2);
        game.Hand.Click("leaveGame");
        game.Hand.Step(2);
        game.Hand.Click(answer);
        game.Hand.Step(2);
    }
    CHECK(leaving.TimesAsked == 1);
    game.Hand.Wait(1);
    CHECK_FALSE(game.App.FindScene("town"));
}

TEST_CASE("After watching a challenge from an online town, the player returns to that town") {
    OnlineGame game(5);
    // Without the loading screen, a few steps are enough to get from one scene to the next.
    Settings::SkipLoadingScreen.Set(true);
    game.OpenTown();
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    Multiplayer::Models::GetChallengeReplay replay;
    replay.ReplayCommandsBase64 = ToBase64(std::vector{LevelCommand{2, CommandIDs::BUYRIG, -1, {Fix32(0)}}});
    replay.LevelInput.Seed = 7;
    replay.LevelInput.Province = "fertile";
    replay.LevelInput.OilSupply = 20000;
    // Using the constant keeps the recording playable when the version is raised.
    replay.LevelInput.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    replay.LevelInput.LevelConfig = ToJson(GetUsualRules(false));
    // The last argument says where the replay was started: in a profile opened from the online
    // town. Closing the replay must therefore lead back to the town and not to a menu.
    scenes.LoadChallengeReplay(replay, ReplayInfo::CreateChallengeInfo("Bo", {}, {}),
                               PreReplayMenuState::ProfileMenuState(8, "Bo", ProfileMenuOpenedFrom::MP_TOWN));
    game.Hand.Step(5);
    REQUIRE(game.App.FindScene("level"));
    CHECK(GameKind::Now().Type == GameType::Challenge);
    scenes.CloseExcerpt();
    game.Hand.Step(5);
    REQUIRE(game.App.FindScene("town"));
    CHECK(GameKind::Now().Type == GameType::OnlineCampaign);
    CHECK_FALSE(scenes.HasReplay());
}
