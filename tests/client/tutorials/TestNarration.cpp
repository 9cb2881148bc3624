#include "client/foundation/texts/Localization.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "engine/text/Label.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Somebody who only listens, and answers OK.
struct Listener : TownGame {
    template <class... Args>
    explicit Listener(const Args&... args) : TownGame(args...) {
        Scenes.showTownMsgs = true;
    }
    // What is said now; empty if nobody speaks within a few seconds.
    std::string Hear() {
        for (int i = 0; i < 16 && !Street().guyManager->IsPanelOpen(); ++i) Hand.Wait(0.5f);
        return Street().guyManager->IsPanelOpen() ? Street().guyManager->guyPanel->Dialog->Text : "";
    }
    void Answer() {
        Hand.Click("guyPanel/okButton");
        Hand.Step(3);
    }
    bool Says(std::string_view key) {
        const std::string heard = Hear();
        CAPTURE(heard);
        CHECK(heard == Localization::GetString(key));
        if (const char* look = std::getenv("LOOK")) Hand.Save(std::string(look) + "/" + std::string(key) + ".png");
        Answer();
        return !heard.empty();
    }
    bool IsSeen(BuildingType type) { return Street().FindBuilding(type)->GetNode().IsActive(); }
};

}  // namespace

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
