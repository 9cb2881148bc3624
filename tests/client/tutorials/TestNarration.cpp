#include "client/town/cards/TenantCards.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/tutorials/level/LessonPointer.hpp"
#include "tests/client/tutorials/Listener.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("With lessons switched off in the first town, land is available immediately") {
    Listener game("gushmere");
    SetBool("Settings.ShowTutorials", true);
    game.Campaigns.CampaignSave->TutorialData.IsInitialTutorial = true;
    game.Scenes.HandOver.Town.IsSameVisit = true;
    game.OpenTown();
    SetBool("Settings.ShowTutorials", false);
    game.Hand.Click("playwagon");
    game.Hand.Step(2);
    CHECK(game.Street().GetJill()->IsPanelOpen());
    game.Hand.Click("okButton");
    game.Hand.Wait(3);
    CHECK_FALSE(game.App.FindScene("level"));
    game.Visit("townhall");
    const auto offers = BuildingOffers::Of(BuildingType::TOWNHALL).GetTickets(*TownState::Now());
    CHECK(std::ranges::count(offers, TicketAction::LandAuction, &TicketInfo::Action) == 1);
}

TEST_CASE("The first year: the guided land, the first own land, the bank, and the rivals") {
    const bool looks = std::getenv("LOOK") != nullptr;
    Listener game("gushmere", looks, looks && std::getenv("CHINESE") ? "chinese" : "english");
    SetBool("Settings.ShowTutorials", true);
    game.Campaigns.CampaignSave->TutorialData.IsInitialTutorial = true;
    game.OpenTown();
    CHECK_FALSE(game.IsSeen(BuildingType::BANK));
    CHECK_FALSE(game.IsSeen(BuildingType::FACTORY));
    game.Says("narrative_new_townhall");
    game.Says("narrative_new_townhall_repeat");
    CHECK(game.Hear() == "");
    CHECK(game.Street().GetJill()->buildingPointer->IsActive());
    game.Hand.Wait(4);
    game.Says("narrative_new_townhall_repeat");  // the message is repeated until the speaker leaves

    game.Hand.Click("playwagon");
    game.Hand.Step(2);
    game.Hand.Click("okButton");
    game.Hand.Wait(3);
    REQUIRE(game.App.FindScene("level"));
    game.Scenes.LeaveFirstLesson();
    game.Hand.Wait(1);
    CHECK_FALSE(game.Street().FindBuilding(BuildingType::BANK)->IsConstructed());
    game.Says("narrative_mayor_afterlevel1");
    REQUIRE(game.Street().GetOpenScreen());
    game.Player().CurrentEstateID = 0;
    game.Street().GetOpenScreen()->Close();
    game.Hand.Step(2);
    CHECK(game.Street().FindBuilding(BuildingType::BANK)->IsConstructed());
    CHECK_FALSE(game.Street().cards->GetCard(1).GetNode().IsActive());
    game.Says("narrative_new_bank");
    game.Says("tut_bank_loand_report");
    game.Announces("1908");
    CHECK(game.Street().cards->GetCard(3).GetNode().IsActive());
    CHECK(game.Hear() == "");
    CHECK(game.Street().BuildingClicked(BuildingType::BANK));
    CHECK(game.GetLines() == "");
}

TEST_CASE("Nobody speaks during a question to the player") {
    Listener game;
    game.Data().Occasion = 2;
    game.Player().CurrentEstateID = 0;
    game.OpenTown();
    game.Hand.Step(2);  // a speaker is still approaching
    game.Hand.Click("playwagon");
    Jill& question = *game.Street().GetJill();
    REQUIRE(question.IsPanelOpen());
    CHECK(game.Hear() == "");
    CHECK(question.IsPanelOpen());
    question.ClosePanel();
    game.Says("narrative_new_factory");
}

TEST_CASE("A player who returns to a year from the menu has already met its new character") {
    Listener game("gushmere");
    game.Data().Occasion = 2;
    game.Player().CurrentEstateID = 0;
    game.OpenTown();
    game.Says("narrative_new_factory");
    SceneSwitcher::Instance()->HandOver.Town.IsSameVisit = false;
    game.OpenTown();
    CHECK(game.Hear() == "");
}

TEST_CASE("The mayor doesn't announce a share sale that is already over") {
    for (const bool hasLand : {false, true}) {
        CAPTURE(hasLand);
        Listener game("gushmere");
        game.Data().Occasion = 8;
        game.Player().CurrentEstateID = hasLand ? 0 : -1;
        game.OpenTown();
        game.Street().OpenDueScreen(Due::Shares);
        game.Data().LevelStocks.at(7) = 0;
        game.Street().GetOpenScreen()->Close();
        if (!hasLand) game.Says("introduce_area2start_mayor_area2");
        if (!hasLand) CHECK(game.Street().GetOpenScreen());
        if (hasLand) CHECK(game.Hear() == "");
        const auto& heard = game.Campaigns.CampaignSave->TutorialData.CompletedTutorials;
        CHECK(std::ranges::count(heard, "mayor_stock_auction") == 0);  // he explains shares next year
    }
}

TEST_CASE("After the first flight, the mayor points out the balloon even if the player bids for land first") {
    Listener game("underground");
    game.Data().Occasion = game.Data().LastDeepModeOccasion = 4;
    game.OpenTown();
    game.Street().OpenDueScreen(Due::Land);
    game.Player().CurrentEstateID = 0;
    game.Street().GetOpenScreen()->Close();
    game.Says("narrative_mayor_underground_intro_balloon");
}

TEST_CASE("Vantrel's first year: land, then a train with another mayor; the others speak when visited, once") {
    const bool looks = std::getenv("LOOK") != nullptr;
    Listener game("vantrel", looks, looks && std::getenv("CHINESE") ? "chinese" : "english");
    game.OpenTown();
    CHECK_FALSE(game.IsSeen(BuildingType::SHED));
    // Only the mayor is in town, so a click on a shop or the wagon counts as one on the street, and accepts his
    // invitation.
    CHECK(game.Hear() == Localization::GetString("narrative_mayor_afterlevel1_dlc"));
    CHECK_FALSE(game.Street().Visit(BuildingType::STABLE));
    game.Street().GetJill()->DisplayPanel();
    CHECK_FALSE(game.Street().GetJill()->IsPanelOpen());
    game.Hand.Wait(1);
    game.Hand.Click("street/stable");
    game.Hand.Step(2);
    REQUIRE(game.Street().GetOpenScreen());
    game.Player().CurrentEstateID = 0;
    game.Street().GetOpenScreen()->Close();
    game.Hand.Step(2);
    // The town ignores clicks while the train is arriving.
    CHECK_FALSE(game.Street().BuildingClicked(BuildingType::TOWNHALL));
    game.Hand.Click("street/stable");  // opens as soon as the train has arrived; the mayor speaks afterwards
    for (int i = 0; i < 40 && !game.Street().panel->IsShowing(BuildingType::STABLE); ++i) game.Hand.Wait(0.5f);
    const auto greets = [&](const char* words) {
        game.Hand.Wait(2);
        REQUIRE(game.Street().panel->IsShowing(BuildingType::STABLE));
        CHECK(game.Street().panel->sheetText->Text.starts_with(Localization::GetString(words)));
        game.Street().BuildingClicked(BuildingType::NONE);
    };
    greets("narrative_new_train_stable");
    game.Announces("1930");
    CHECK(game.Hear() == "");
    CHECK(game.Street().BuildingClicked(BuildingType::STABLE));
    greets("narrative_welcome_stable");
    const auto speaks = [&](const char* words) {
        const auto town = TownState::Now();
        std::vector<std::string> told;
        return std::ranges::count(ChooseMessages(MessagesOf(town->Definition()), TownMoment::Street, *town, told),
                                  words, &TownMessage::Text) > 0;
    };
    game.Data().Occasion = 5;
    CHECK(speaks("narrative_new_train_factory"));
    game.Data().Occasion = 7;
    CHECK_FALSE(speaks("narrative_new_train_stable"));
    CHECK(game.GetLines() == "");
}

TEST_CASE("Underground, a mayor sells land from a car and leaves before the other's train arrives") {
    const bool looks = std::getenv("LOOK") != nullptr;
    Listener game("underground", looks, looks && std::getenv("CHINESE") ? "chinese" : "english");
    game.OpenTown();
    game.Says("narrative_mayor_underground_intro_car");
    game.Says("narrative_mayor_underground_intro_land");
    REQUIRE(game.Street().GetOpenScreen());
    game.Player().CurrentEstateID = 0;
    game.Street().GetOpenScreen()->Close();
    game.Hand.Step(2);
    game.Announces("1916");
    CHECK(game.Hear() == "");
    CHECK(game.Street().BuildingClicked(BuildingType::STABLE));
    CHECK(game.GetLines() == "");
}

// Opens the town in the year in which the first shop opens, with the lesson about this shop.
static void OpenFactoryLesson(Listener& game) {
    Settings::ShowTutorials.Set(true);
    game.Data().Occasion = 2;
    game.Player().CurrentEstateID = 0;
    game.OpenTown();
    game.Says("narrative_new_factory");
}

TEST_CASE("The first shop explains how to buy; the player can follow it, leave, or buy immediately") {
    enum Player { Follows, Leaves, KnowsIt };
    for (const Player player : {Follows, Leaves, KnowsIt}) {
        CAPTURE(player);
        Listener game("gushmere");
        OpenFactoryLesson(game);
        const auto& sheet = game.Scene->Find("canvas/panel")->Find("sheetText")->Require<Engine::Label>();
        const auto waitFor = [&](const auto& condition) {
            for (int i = 0; i < 40 && !condition(); ++i) game.Hand.Wait(0.25f);
            REQUIRE(condition());
        };
        const auto says = [&](const char* words) { return sheet.Text == Localization::GetString(words); };
        const Engine::Node& hand = *game.Scene->Find("targetPointer/hand");
        waitFor([&] { return says("narrative_welcome_factory_tut1"); });
        game.Hand.Wait(1);
        CHECK_FALSE(hand.IsActive());
        if (player == Follows) {
            game.Hand.Click("confirmButton");
            waitFor([&] { return hand.IsActive(); });
            CHECK(says("narrative_welcome_factory_tut2"));
            game.Hand.Wait(1);
            game.Hand.Click("0/button");
            game.Hand.Step(3);
            CHECK_FALSE(hand.IsActive());
            waitFor([&] { return hand.IsActive(); });
            game.Hand.Wait(1);
            game.Hand.Click("pictureHint");
            game.Hand.Step(3);
            CHECK(says("narrative_welcome_factory_tut3"));
        } else {
            game.Hand.Click(player == Leaves ? "exitButton" : "0/button");
        }
        game.Hand.Wait(1);
        CHECK_FALSE(hand.IsActive());
        CHECK_FALSE(LessonPointer::Of(*game.Scene).IsOccluding());
        if (player != KnowsIt) game.Visit("factory");
        if (player != KnowsIt) game.Hand.Click("0/button");
        game.Hand.Wait(1);  // waits until the slide screen has rolled down
        game.Hand.Click("confirmButton");
        game.Hand.Step(2);
        CHECK(game.Player().OwnedUpgrades == std::vector<std::string>{"rig_speed_2"});
        CHECK(game.GetLines() == "");
    }
}
