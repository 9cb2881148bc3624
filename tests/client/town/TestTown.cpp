#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/screens/profits/ProfitsWindow.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/DiaDoek.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/town/street/TownEnd.hpp"
#include "client/town/street/TownPauseMenu.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/text/Label.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A loan is requested, confirmed, shown and saved") {
    TownGame game;
    game.Data().Occasion = 2;
    game.OpenTown();
    const int money = game.Player().Money(), unit = game.Data().Campaign->LoanUnitSize;
    game.Visit("bank");
    game.Hand.Click("0/button");
    game.Hand.Step(2);
    const auto read = [&](const char* id) { return game.Hand.Find(id).Require<Engine::Label>().Text; };
    // While the player holds a button down, the amount keeps changing.
    for (const char* id : {"plus", "minus"}) {
        game.Hand.Wait(1);
        const Engine::PixelPoint button = game.Hand.FindVisibleCentre(id);
        game.Hand.Press(button);
        game.Hand.Wait(1);
        game.Hand.Release(button);
        game.Hand.Wait(1);
        const std::string shown = game.Hand.Find("counter").Require<MoneyCounterDisplay>().GetText();
        CHECK((shown == "¥0") == (std::string_view(id) == "minus"));
    }
    for (int i = 0; i < 3; ++i) game.Hand.Click("plus");
    CHECK(game.Player().Money() == money);
    // The bank must announce when it will deduct the debt, and the exact amount.
    CHECK(read("sheetText").find("when the lease ends") != std::string::npos);
    Campaign::TenantData borrower = game.Player();
    borrower.LoanUnits = 3;
    CHECK(read("interest").find(FormatMoney(game.Data().GetTenantDebt(borrower))) != std::string::npos);
    // The bank asks two questions: whether to apply the change that the player hasn't confirmed, and whether they
    // really want such a large loan.
    game.Hand.Click("exitButton");
    game.Hand.Step(2);
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    CHECK(game.Player().Money() == money + 3 * unit);
    CHECK(game.Player().LoanUnits == 3);
    CHECK(game.Street().activePanel == BuildingType::NONE);
    const auto saved = SavefileHelper::Instance()->LoadCampaign("mine");
    REQUIRE(saved);
    CHECK(saved->CampaignData->ActivePlayer().LoanUnits == 3);
    CHECK(game.GetLines() == "");
}

TEST_CASE("A click beside the driver's answer closes it, but her question needs an answer, which Return gives") {
    for (const auto& [asks, loans] : {std::pair{false, 0}, {true, 0}, {true, 1}}) {
        CAPTURE(asks);
        CAPTURE(loans);
        TownGame game;
        game.Data().Occasion = 2;
        game.Player().CurrentEstateID = asks ? 0 : -1;
        game.Player().LoanUnits = loans;
        game.OpenTown();
        game.Hand.Wait(3);
        game.Hand.Click(*game.App.Pointers.FindVisibleCentre(game.Street().GetJill()->GetNode()));
        game.Hand.Wait(1.5f);
        REQUIRE(game.Street().GetJill()->IsPanelOpen());
        const auto& bank = game.Street().FindBuilding(BuildingType::BANK)->GetNode();
        game.Hand.Click(*game.App.Pointers.FindVisibleCentre(bank));
        game.Hand.Wait(0.3f);
        CHECK(game.Street().GetJill()->IsPanelOpen() == asks);
        CHECK(game.Street().activePanel == BuildingType::NONE);
        game.Hand.Type(Engine::Key::Return);
        CHECK(game.Street().GetJill()->StartedLevel == asks);
        CHECK(game.Player().LoanUnits == loans);
    }
}

TEST_CASE("A click on the wagon doesn't accept the mayor's invitation, but a click on the town hall does") {
    TownGame game;
    MainStreet& street = game.OpenTown();
    street.AddBuildingMessage({.Building = BuildingType::TOWNHALL, .Text = "Come in!", .Invites = Due::Land});
    const auto hear = [&] {
        for (int i = 0; i < 40 && !street.guyManager->IsPanelOpen(); ++i) game.Hand.Wait(0.2f);
        game.Hand.Wait(1.5f);
        return street.guyManager->IsPanelOpen();
    };
    REQUIRE(hear());
    game.Hand.Click(*game.App.Pointers.FindVisibleCentre(street.GetJill()->GetNode()));
    game.Hand.Wait(1);
    CHECK_FALSE(street.GetOpenScreen());
    REQUIRE(street.GetJill()->IsPanelOpen());  // the driver explains that the player has no land yet
    game.Hand.Click("okButton");
    REQUIRE(hear());
    game.Hand.Click(street.FindBuilding(BuildingType::TOWNHALL)->door->GetPixelPosition());
    game.Hand.Wait(1);
    CHECK(dynamic_cast<LandAuction*>(street.GetOpenScreen()));
}

TEST_CASE("An invention can be bought once, for its price") {
    TownGame game;
    game.Data().Occasion = 3;
    game.Player().SetMoney(20000);
    game.OpenTown();
    game.Visit("workshop");
    game.Hand.Click("0/button");
    game.Hand.Wait(1);
    const int price = game.Data().Campaign->FindUpgrade("mole")->Price;
    const Engine::Node& slide = game.Hand.Find("diaDoek");
    CHECK(slide.IsActive());
    game.Hand.Click("confirmButton");
    game.Hand.Wait(1);
    CHECK_FALSE(slide.IsActive());
    CHECK(game.Player().OwnedUpgrades == std::vector<std::string>{"mole"});
    CHECK(game.Player().Money() == 20000 - price);
    CHECK(game.Street().panel->sheetText->Text == Localization::GetString("upgrade_purchased_brimley"));
    // The bought upgrade is now the first of the owned ones. It still shows its price, but can't be bought again.
    const auto tickets = BuildingOffers::Of(BuildingType::WORKSHOP).GetTickets(*TownState::Now());
    const auto owned = std::ranges::find(tickets, "mole", &TicketInfo::Subject);
    CHECK(owned->Header == Localization::GetString("owned_upgrade"));
    const std::string row = std::to_string(owned - tickets.begin());
    CHECK(game.Hand.Find(row + "/price").Require<Engine::Label>().Text == FormatPrice(price));
    game.Hand.Click(row + "/button");
    game.Hand.Wait(1);
    CHECK(slide.IsActive());
    CHECK(game.Street().panel->diaDoek->cost->GetNode().IsActiveInScene());
    CHECK_THROWS(game.Hand.Click("confirmButton"));
    CHECK(game.GetLines() == "");
}

TEST_CASE("Without loans, a player who needs an invention's price for their land is told so") {
    TownGame game;
    game.Data().Occasion = 3;
    auto limited = std::make_shared<Campaign::Campaign>(*game.Data().Campaign);
    limited->YearsWithoutLoans = 3;
    game.Data().Campaign = limited;
    game.Player().SetMoney(limited->FindUpgrade("mole")->Price);
    game.OpenTown();
    game.Visit("workshop");
    game.Hand.Click("0/button");
    game.Hand.Wait(1);
    game.Hand.Click("confirmButton");
    game.Hand.Step(2);
    CHECK(game.Hand.Find("buttonTip").Require<ButtonTipBox>().name->Text == Localization::GetString("fest_purse"));
}

TEST_CASE("A shop's arrow disappears after the visit, and the town hall's stays while something is due") {
    TownGame game;
    game.Data().Occasion = 3;
    for (int opening = 0; opening < 2; ++opening) {  // the arrow comes back with the town, although the offer was seen
        game.OpenTown();
        const auto isMarked = [&](BuildingType type) { return game.Street().FindBuilding(type)->IsPointerShowing(); };
        CHECK(isMarked(BuildingType::WORKSHOP));
        game.Visit("workshop");
        game.Hand.Click("0/button");
        for (const char* house : {"townhall", "bank"}) game.Visit(house);
        CHECK_FALSE(isMarked(BuildingType::WORKSHOP));
        CHECK(isMarked(BuildingType::TOWNHALL));
    }
}

TEST_CASE("In town, a click on the empty street confirms a speech, but doesn't answer a question") {
    for (const bool asks : {false, true}) {
        CAPTURE(asks);
        TownGame game;
        game.Data().Occasion = 7;
        MainStreet& street = game.OpenTown();
        street.AddBuildingMessage({.Building = BuildingType::TOWNHALL, .Text = "Rain!", .HasCancelButton = asks});
        for (int i = 0; i < 40 && !street.guyManager->IsPanelOpen(); ++i) game.Hand.Wait(0.2f);
        REQUIRE(street.guyManager->IsPanelOpen());
        const auto click = [&] {
            const Engine::Vec2 sky = Engine::GetScreenArea(*game.Scene->Find("canvas/ground")).Max;
            game.Hand.Click(Engine::PixelPoint{sky.X * 0.9f, sky.Y * 0.8f});
            game.Hand.Step(2);
        };
        click();  // the player can't have read the text yet
        CHECK(street.guyManager->IsPanelOpen());
        game.Hand.Wait(1);
        click();
        CHECK(street.guyManager->IsPanelOpen() == asks);
    }
}

TEST_CASE("Without moles the player is warned before buying upgrades for them") {
    TownGame game;
    game.Data().Occasion = 8;
    game.OpenTown();
    const auto warns = [] {
        const auto tickets = BuildingOffers::Of(BuildingType::WORKSHOP).GetTickets(*TownState::Now());
        const auto trained = std::ranges::find(tickets, "mole_diamond", &TicketInfo::Subject);
        return trained->SheetText.ends_with("Buy the oil moles first.");
    };
    CHECK(warns());
    game.Player().OwnedUpgrades.push_back("mole");
    CHECK_FALSE(warns());
}

TEST_CASE("After a level its profits are counted first; then people speak") {
    TownGame game("gushmere", std::getenv("LOOK") != nullptr);
    game.Data().Occasion = 4;
    const float profits[]{8200, 14000, 400, -2600};
    for (size_t i = 0; i < 4; ++i) game.Data().Tenants[i].LastProfit = profits[i];
    game.Campaigns.CampaignSave->LastOccasionDebt = 3241;
    game.Scenes.HandOver.Town.HasPlayed = true;
    game.OpenTown();
    game.Hand.Wait(4);
    REQUIRE(game.Street().GetOpenScreen());
    // The displayed profit must be that of the land. The repaid loan is shown separately.
    const auto labels = game.Street().GetOpenScreen()->GetNode().GetAllBelow<Engine::Label>();
    for (const char* words : {"¥8'200", "Loan repaid: ¥3'241"}) {
        CHECK(std::ranges::any_of(labels,
                                  [&](auto* one) { return one->GetNode().IsActiveInScene() && one->Text == words; }));
    }
    if (std::getenv("LOOK")) game.Hand.Save(std::string(std::getenv("LOOK")) + "/profits.png");
    game.Hand.Click("close");
    game.Hand.Step(3);
    CHECK_FALSE(game.Street().GetOpenScreen());
    CHECK(game.Street().BuildingClicked(BuildingType::BANK));
    CHECK(game.GetLines() == "");
}

TEST_CASE("The bank's report is about this campaign's last year, whatever was played later") {
    TownGame game;
    game.Data().Occasion = 4;
    LevelStats stats;
    stats.EarnedFromOilCompany = {Fix64(900), Fix64(100)};
    game.Campaigns.CampaignSave->LastLevelStats = stats;
    game.Campaigns.CampaignSave->LastOccasionDebt = 300;
    REQUIRE(game.Campaigns.SaveCurrentCampaign(false));
    REQUIRE(game.Campaigns.LoadCampaign("mine"));
    game.Scenes.LevelStats.reset();
    game.Scenes.DeepModeLevelStats.emplace(LevelConfig());
    game.OpenTown();
    game.Visit("bank");
    game.Hand.Click("1/button");
    game.Hand.Step(2);
    game.Hand.Click("confirmButton");
    game.Hand.Step(3);
    CHECK(game.Hand.Find("resultAmount").Require<Engine::Label>().Text == "¥700");
}

TEST_CASE("The balloon appears a year ahead, waits in its year, and carries only the player") {
    struct Year {
        int Occasion, Played;
        bool IsHere, IsFar;
    };
    for (const auto& [occasion, played, isHere, isFar] :
         {Year{2, -2, false, false}, {3, -2, false, true}, {4, -2, true, false}, {4, 4, false, false}}) {
        CAPTURE(occasion);
        TownGame game("underground");
        game.Data().Occasion = occasion;
        game.Data().LastDeepModeOccasion = played;
        game.OpenTown();
        const Engine::Node& street = *game.Street().streetRoot->Find("street");
        CHECK(street.Find("balloon/balloon")->IsActive() == isHere);
        CHECK(street.Find("backgroundBalloon")->IsActive() == isFar);
        if (!isHere) continue;
        for (const char* text : {"a", "b"}) game.Street().AddBuildingMessage({BuildingType::TOWNHALL, text});
        game.Hand.Click("street/balloon/balloon");  // clicks the object itself, not only its sign
        game.Hand.Wait(2);
        game.Hand.Click("confirmButton");
        game.Hand.Step(2);
        CHECK_FALSE(game.Street().BuildingClicked(BuildingType::BANK));
        game.Hand.Wait(5);
        CHECK(game.App.FindScene("level"));
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("A click on a house works during speeches: finished ones are closed, and all others follow afterwards") {
    for (const bool hasPlayed : {false, true}) {
        CAPTURE(hasPlayed);
        TownGame game;
        game.Data().Occasion = 7;
        game.Scenes.HandOver.Town.HasPlayed = hasPlayed;
        Settings::ShowProfitsPanel.Set(false);
        game.OpenTown();
        std::string told;
        for (const char* text : {"a", "b", "c"}) {
            game.Street().AddBuildingMessage({BuildingType::TOWNHALL, text, [&told, text] { told += text; }});
        }
        const GuyManager& guys = *game.Street().guyManager;
        const auto listen = [&] {
            for (int i = 0; i < 40 && !guys.IsPanelOpen(); ++i) game.Hand.Wait(0.2f);
            return guys.IsPanelOpen() ? guys.guyPanel->Dialog->Text : "";
        };
        const auto visit = [&](BuildingType type) {
            game.Street().Visit(type);
            game.Hand.Wait(6);
            CHECK(game.Street().panel->IsShowing(type));
            CHECK_FALSE(game.Street().IsCalm());
            game.Hand.Click("exitButton");
        };
        visit(BuildingType::BANK);  // the player clicks while the mayor is still approaching
        CHECK(told == "");
        CHECK(listen() == "a");
        visit(BuildingType::FACTORY);  // the player clicks before they can have read anything
        CHECK(told == "");
        CHECK(listen() == "a");
        game.Hand.Wait(3);
        visit(BuildingType::WORKSHOP);
        CHECK(told == "a");
        for (const char* text : {"b", "c"}) {
            CHECK(listen() == text);
            game.Hand.Wait(1);
            game.Hand.Click("okButton");
            game.Hand.Step(3);
        }
        CHECK(told == "abc");
        game.Hand.Wait(4);
        CHECK(game.Street().IsCalm());
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("A walking player waits until the cabinet of curiosities closes") {
    TownGame game("vantrel");
    game.Data().Occasion = 7;
    game.OpenTown();
    game.Street().AddBuildingMessage({BuildingType::TOWNHALL, "a"});
    game.Hand.Step(2);
    CHECK(game.Street().BuildingClicked(BuildingType::UNDERGROUND));
    game.Hand.Wait(5);
    REQUIRE(game.Street().GetOpenScreen());
    CHECK_FALSE(game.Street().guyManager->IsPanelOpen());
    game.Street().GetOpenScreen()->Close();
    game.Hand.Wait(3);
    CHECK(game.Street().guyManager->IsPanelOpen());
}

TEST_CASE("The deepest player is ranked highest, whatever the profit") {
    TownGame game("underground");
    auto& tenants = game.Data().Tenants;
    game.Data().LastDeepModeOccasion = game.Data().Occasion = 4;
    const float profits[]{1500, 900, 0, 0}, depths[]{190, 240, 130, 110};
    for (size_t i = 0; i < tenants.size(); ++i) {
        tenants[i].LastProfit = profits[i];
        tenants[i].LastDepthReached = depths[i];
    }
    const auto stacks = CountProfits(game.Data());
    CHECK(stacks[1].Height > stacks[0].Height);
    CHECK(stacks[0].Height > stacks[2].Height);
    CHECK(stacks[2].Height > stacks[3].Height);
    CHECK(stacks[0].Bills > stacks[1].Bills);
    const auto refunded = CountProfits(game.Data(), 1500);  // the player has returned the land for a refund
    CHECK(refunded[0].Amount == 1500);
    CHECK(refunded[0].Bills == 0);
}

TEST_CASE("A shop's list starts at the top on every visit") {
    TownGame game;
    game.Data().Occasion = 20;
    game.OpenTown();
    game.Visit("workshop");
    Engine::List& tickets = *game.Street().panel->tickets;
    REQUIRE(tickets.GetRange() > 0);
    tickets.ScrollTo(tickets.GetRange());
    game.Hand.Step();
    CHECK(tickets.GetOffset() > 0);
    game.Hand.Click("exitButton");
    game.Hand.Wait(4);  // waits until the shopkeeper has gone inside
    game.Visit("workshop");
    REQUIRE(tickets.GetRange() > 0);
    CHECK(tickets.GetOffset() == 0);
}

TEST_CASE("A double click buys once, and doesn't reach what is behind the panel") {
    struct Case {
        const char *Campaign, *House;
        BuildingType Type;
        const char* Ticket;
        std::function<int(TownGame&)> Count;
    };
    const Case cases[] = {
        {"underground", "saloon", BuildingType::SALOON, "saloon_dynamite",
         [](auto& game) { return game.Data().TimesBoughtDynamite; }},
        {"gushmere", "bank", BuildingType::BANK, "bank_diamonds",
         [](auto& game) { return 5 - game.Player().Diamonds; }},
        {"gushmere", "workshop", BuildingType::WORKSHOP, "",
         [](auto& game) { return static_cast<int>(game.Player().OwnedUpgrades.size()); }},
    };
    for (const Case& one : cases) {
        CAPTURE(one.House);
        TownGame game(one.Campaign);
        game.Data().Occasion = std::string(one.House) == "workshop" ? 6 : 2;
        game.Player().SetMoney(90000);
        game.Player().Diamonds = 5;
        game.Data().DynamiteOffer = {1, 500};
        game.OpenTown();
        game.Visit(one.House);
        Engine::List& tickets = *game.Street().panel->tickets;
        const int before = one.Count(game);
        for (const int dealt : {1, 2}) {
            const auto offers = BuildingOffers::Of(one.Type).GetTickets(*TownState::Now());
            const auto wanted = std::ranges::find_if(offers, [&](const TicketInfo& ticket) {
                return *one.Ticket ? ticket.Label == one.Ticket : ticket.Price > 0 && !ticket.IsDone;
            });
            REQUIRE(wanted != offers.end());
            tickets.ScrollTo(*one.Ticket ? tickets.GetRange() : 0);
            game.Hand.Click(std::to_string(wanted - offers.begin()) + "/button");
            game.Hand.Wait(1);
            const Engine::PixelPoint deal = game.Hand.FindVisibleCentre("confirmButton");
            for (int tap = 0; tap < 3; ++tap) {
                game.Hand.Press(deal);
                game.Hand.Release(deal);
                game.Hand.Wait(0.1f);
            }
            CHECK(one.Count(game) - before == dealt);
            CHECK(game.Street().panel->IsShowing(one.Type));
            game.Hand.Wait(1);
        }
    }
}

TEST_CASE("A ticket can be hidden, and passes its group's header to the next one") {
    TownGame game;
    game.Data().Occasion = 7;
    game.Player().SetMoney(20000);
    game.OpenTown().ticketFilters.emplace("workshop_mole", [] { return false; });
    game.Visit("workshop");
    CHECK(game.Hand.Find("0/header").Require<Engine::Label>().Text == "For sale");
    game.Hand.Click("0/button");
    game.Hand.Wait(1);
    game.Hand.Click("confirmButton");
    game.Hand.Step(2);
    CHECK(game.Player().OwnedUpgrades == std::vector<std::string>{"scanner"});
}

TEST_CASE("Return buys the selected offer, but only once the player can have seen it") {
    for (const bool usesMouse : {true, false}) {
        CAPTURE(usesMouse);
        TownGame game;
        game.Data().Occasion = 7;
        game.Player().SetMoney(20000);
        game.OpenTown();
        game.Visit("workshop");
        const auto isFramed = [](Engine::Node& node) { return !node.FindAll("chosen_frame").empty(); };
        Engine::Node& panel = game.Street().panel->GetNode();
        CHECK_FALSE(isFramed(panel));
        if (usesMouse) {
            game.Hand.Click("0/button");
        } else {
            for (int i = 0; i < 9 && !isFramed(game.Hand.Find("0/button")); ++i) game.Hand.Type(Engine::Key::Tab);
            game.Hand.Type(Engine::Key::Return);
            game.Hand.Type(Engine::Key::Return);  // too early to have seen the offer
        }
        CHECK(game.Player().OwnedUpgrades.empty());
        game.Hand.Wait(1);
        CHECK(isFramed(panel) != usesMouse);  // players who only use the mouse never see a frame
        game.Hand.Type(Engine::Key::Return);
        game.Hand.Step(2);
        CHECK(game.Player().OwnedUpgrades.size() == 1);
    }
}

TEST_CASE("Escape opens and closes the pause menu in the street") {
    TownGame game;
    game.Data().Occasion = 2;
    game.OpenTown();
    const auto isPaused = [&] { return game.App.FindScene("town")->Find("canvas/pauseMenu")->IsActive(); };
    for (const bool expected : {true, false, true}) {
        game.Hand.Type(Engine::Key::Escape);
        game.Hand.Step(2);
        CHECK(isPaused() == expected);
    }
    game.Hand.Click("resume");
    game.Hand.Step(2);
    game.Visit("bank");
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step(2);
    CHECK_FALSE(isPaused());
    CHECK(game.Street().activePanel == BuildingType::NONE);
}

TEST_CASE("The pause menu stops everything behind it, which continues afterwards") {
    TownGame game("vantrel");
    game.Data().Occasion = 4;
    MainStreet& street = game.OpenTown();
    const Engine::SceneClock& clock = game.Scene->Clock;
    const auto pause = [&] {
        game.Hand.Wait(0.3f);
        street.pauseMenu->GetNode().SetActive(true);
        const double time = clock.Time;
        game.Hand.Wait(3);
        CHECK(clock.Time == time);
        game.Hand.Click("resume");
        CHECK(clock.Scale == 1);
    };
    street.AddBuildingMessage({.Building = BuildingType::BANK, .Text = "Well?"});
    pause();
    CHECK_FALSE(street.guyManager->IsPanelOpen());
    game.Hand.Wait(3);
    CHECK(street.guyManager->IsPanelOpen());

    auto& auction = dynamic_cast<LandAuction&>(street.OpenScreen("screens/land_auction"));
    game.Hand.Wait(1);
    auction.MayorButton();
    pause();
    game.Hand.Wait(20);
    CHECK(auction.pawns.at(&game.Player())->pointer->IsActive());
}

TEST_CASE("A character who has introduced themselves in the street greets visitors differently") {
    TownGame game;
    game.Data().Occasion = TownState::Now()->Find(BuildingType::STABLE)->Occasion;
    const auto greet = [] { return BuildingOffers::Of(BuildingType::STABLE).GetSheetText(*TownState::Now()); };
    CHECK(greet() == Localization::GetString("narrative_new_stable"));
    game.Scenes.HandOver.Town.IsSameVisit = false;
    game.OpenTown();
    for (int i = 0; i < 9; ++i) {
        game.Hand.Wait(3);
        if (game.Street().guyManager->IsPanelOpen()) game.Hand.Click("okButton");
    }
    CHECK(greet() == Localization::GetString("narrative_welcome_stable"));
}

TEST_CASE("Escape closes only the topmost window") {
    TownGame game("gushmere");
    game.Data().Occasion = 3;
    MainStreet& street = game.OpenTown();
    game.Hand.Wait(1);
    const auto& scroll = *street.cards->GetCard(0).scroll;
    const auto isPaused = [&] { return game.App.FindScene("town")->Find("canvas/pauseMenu")->IsActive(); };
    const auto escape = [&] {
        game.Hand.Type(Engine::Key::Escape);
        game.Hand.Wait(1);
    };
    game.Visit("bank");
    street.cards->GetCard(0).scroll->Slide(true);
    game.Hand.Wait(1);
    escape();
    CHECK_FALSE(scroll.IsOpen());
    CHECK(street.activePanel == BuildingType::BANK);
    escape();
    CHECK(street.activePanel == BuildingType::NONE);
    game.Hand.Wait(3);

    street.GetJill()->DisplayPanel();
    REQUIRE(street.GetJill()->IsPanelOpen());
    game.Hand.Step();
    escape();
    CHECK_FALSE(street.GetJill()->IsPanelOpen());

    bool isAgreed = false;
    street.AddBuildingMessage(
        {.Building = BuildingType::BANK, .Text = "Well?", .OnOk = [&] { isAgreed = true; }, .HasCancelButton = true});
    game.Hand.Wait(3);
    REQUIRE(street.guyManager->IsPanelOpen());
    escape();
    CHECK_FALSE(street.guyManager->IsPanelOpen());
    CHECK_FALSE(isAgreed);
    CHECK_FALSE(isPaused());
    game.Hand.Wait(3);
    escape();
    CHECK(isPaused());
}

TEST_CASE("Nobody speaks while last year's report covers the street") {
    TownGame game("gushmere");
    game.Data().Occasion = 3;
    MainStreet& street = game.OpenTown();
    game.Hand.Wait(1);
    TicketInfo ticket;
    ticket.Action = TicketAction::ShowLastReport;
    street.Do(ticket);
    game.Hand.Step(2);
    CHECK_FALSE(street.IsCalm());
    street.AddBuildingMessage({.Building = BuildingType::TOWNHALL, .Text = "News!"});
    game.Hand.Wait(4);
    CHECK_FALSE(street.guyManager->HasActivePanel());
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Wait(4);
    CHECK(street.guyManager->IsPanelOpen());
    CHECK_FALSE(game.App.FindScene("town")->Find("canvas/pauseMenu")->IsActive());
}

TEST_CASE("A player without money for the land is led to the bank, and others speak afterwards") {
    TownGame game;
    game.Data().Occasion = 2;
    game.Player().CurrentEstateID = 0;
    game.Player().SetMoney(10);
    game.Scenes.HandOver.Town.HasPlayed = true;
    Settings::ShowProfitsPanel.Set(false);
    MainStreet& street = game.OpenTown();
    CHECK_FALSE(street.GetOpenScreen());  // the comparison of profits is switched off, so no screen opens
    street.GetJill()->DisplayPanel();
    REQUIRE(street.GetJill()->IsPanelOpen());
    street.AddBuildingMessage({.Building = BuildingType::TOWNHALL, .Text = "News!"});
    game.Hand.Wait(4);
    street.GetJill()->Confirm();
    game.Hand.Wait(5);
    CHECK(street.panel->IsShowing(BuildingType::BANK));
    CHECK(game.Hand.Find("loanPanel").IsActiveInScene());
    street.BuildingClicked(BuildingType::NONE);
    game.Hand.Wait(5);
    CHECK(street.guyManager->IsPanelOpen());
}

TEST_CASE("The wagon's sign says whether the player has land to go to") {
    for (const auto& [estate, text] : {std::pair{-1, "No land yet"}, {0, "To your land"}}) {
        TownGame game;
        game.Data().Occasion = 2;
        game.Player().CurrentEstateID = estate;
        game.Player().SetMoney(10);  // the sign's text must not depend on the player's money
        game.OpenTown();
        CHECK(game.Street().GetJill()->GetNode().Find("buildingName")->Require<Engine::Label>().Text == text);
    }
}

TEST_CASE("A click on the wagon during an unsigned loan works after the question") {
    TownGame game;
    game.Data().Occasion = 2;
    game.Player().CurrentEstateID = 0;
    MainStreet& street = game.OpenTown();
    game.Visit("bank");
    street.panel->OpenLoan();
    game.Hand.Step(2);
    game.Hand.Click("loanPanel/plus");
    street.GetJill()->DisplayPanel();
    game.Hand.Wait(1);
    REQUIRE_FALSE(street.GetJill()->IsPanelOpen());
    game.Hand.Click("cancelButton");
    game.Hand.Wait(1);
    CHECK(street.activePanel == BuildingType::NONE);
    CHECK(street.GetJill()->IsPanelOpen());
    CHECK(game.Player().LoanUnits == 0);
}

TEST_CASE("A player who has lost can restart at the wagon, and the sign doesn't cover it") {
    TownGame game;
    game.Data().Occasion = 9;
    game.Player().Away = true;
    MainStreet& street = game.OpenTown();
    street.end->Show();
    const Engine::PixelPoint sign = game.Hand.FindVisibleCentre("gameoverText");
    for (const Engine::Node* node : game.App.Pointers.GetNodesUnder(sign)) CHECK(node != &*street.end->sign);
    street.GetJill()->DisplayPanel();
    game.Hand.Step(2);
    game.Hand.Click("cancelButton");
    game.Hand.Step(2);
    CHECK(game.Data().Occasion == 9);
    street.GetJill()->DisplayPanel();
    game.Hand.Step(2);
    game.Hand.Click("okButton");
    game.Hand.Wait(1);
    CHECK(game.Data().Occasion == 1);
    CHECK_FALSE(game.Data().PlayerLost());
    CHECK(game.Campaigns.CurrentSaveName == "mine");
}

TEST_CASE("Leaving the town saves what the player has seen, also in the server's copy") {
    for (const bool closesWindow : {true, false}) {
        CAPTURE(closesWindow);
        TownGame game;
        int copies = 0;
        SavefileHelper& saves = *SavefileHelper::Instance();
        game.OpenTown();
        saves.WriteCloud = [&] {
            ++copies;
            return Engine::Promise<>::Resolved();
        };
        game.Campaigns.CampaignSave->SeenUpgrades = {"mole"};
        if (closesWindow) {
            game.App.Quit();
            game.App.Run();
        } else {
            game.Hand.Click("leave");
            game.Hand.Step(2);
            game.Hand.Click("saveAndQuit");
            game.Hand.Step(3);
            CHECK_FALSE(game.App.FindScene("town"));
            CHECK(copies == 1);
        }
        const auto saved = saves.LoadCampaign("mine");
        REQUIRE(saved);
        CHECK(saved->SeenUpgrades == std::vector<std::string>{"mole"});
    }
}
