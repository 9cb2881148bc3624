#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "tests/client/tutorials/Listener.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("The first year: the guided land, land of one's own, the bank, and who the rivals are") {
    const bool looks = std::getenv("LOOK") != nullptr;
    Listener game("gushmere", looks, looks && std::getenv("CHINESE") ? "chinese" : "english");
    game.Campaigns.CampaignSave->TutorialData.IsInitialTutorial = true;
    game.OpenTown();
    CHECK_FALSE(game.IsSeen(BuildingType::BANK));
    CHECK_FALSE(game.IsSeen(BuildingType::FACTORY));
    game.Says("narrative_new_townhall");
    game.Says("narrative_new_townhall_repeat");
    CHECK(game.Hear() == "");
    CHECK(game.Street().GetJill()->buildingPointer->IsActive());
    game.Hand.Wait(4);
    game.Says("narrative_new_townhall_repeat");  // until he goes

    // The guided level ends without a result.
    game.Campaigns.CampaignSave->TutorialData.IsInitialTutorial = false;
    game.Scenes.showTownMsgs = true;
    game.OpenTown();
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
    CHECK(game.Street().cards->GetCard(3).GetNode().IsActive());
    CHECK(game.Hear() == "");
    CHECK(game.Street().BuildingClicked(BuildingType::BANK));
    CHECK(game.GetLines() == "");
}

TEST_CASE("Vantrel's first year: land, then a train with another mayor and a whole town") {
    const bool looks = std::getenv("LOOK") != nullptr;
    Listener game("vantrel", looks, looks && std::getenv("CHINESE") ? "chinese" : "english");
    game.OpenTown();
    CHECK_FALSE(game.IsSeen(BuildingType::SHED));
    game.Says("narrative_mayor_afterlevel1_dlc");
    REQUIRE(game.Street().GetOpenScreen());
    game.Player().CurrentEstateID = 0;
    game.Street().GetOpenScreen()->Close();
    game.Hand.Step(2);
    CHECK_FALSE(game.Street().BuildingClicked(BuildingType::TOWNHALL));  // the train is coming
    game.Says("narrative_new_train");
    for (const char* name : {"bank", "stable", "workshop", "factory", "saloon", "shed"}) {
        game.Says(std::string("narrative_new_train_") + name);
    }
    CHECK(game.Hear() == "");
    CHECK(game.Street().BuildingClicked(BuildingType::STABLE));
    CHECK(game.GetLines() == "");
}

TEST_CASE("Underground, one mayor sells land from his car and is gone before the other's train is there") {
    const bool looks = std::getenv("LOOK") != nullptr;
    Listener game("underground", looks, looks && std::getenv("CHINESE") ? "chinese" : "english");
    game.OpenTown();
    game.Says("narrative_mayor_underground_intro_car");
    game.Says("narrative_mayor_underground_intro_land");
    REQUIRE(game.Street().GetOpenScreen());
    game.Player().CurrentEstateID = 0;
    game.Street().GetOpenScreen()->Close();
    game.Hand.Step(2);
    game.Says("narrative_new_train_underground");
    for (const char* name : {"bank", "stable", "workshop", "factory", "saloon"}) {
        game.Says(std::string("narrative_new_train_underground_") + name);
    }
    CHECK(game.Hear() == "");
    CHECK(game.Street().BuildingClicked(BuildingType::STABLE));
    CHECK(game.GetLines() == "");
}
