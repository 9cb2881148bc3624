#include "client/foundation/texts/Localization.hpp"
#include "client/level/LevelScript.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/screens/underground/UndergroundScript.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
using enum Campaign::ArtifactOfferType;

namespace {

struct CellarGame : TownGame {
    CellarGame() : TownGame("vantrel") {
        Data().Occasion = 24;
        Player().SetMoney(5000);
    }
    void FindAll() {
        for (const auto& artifact : Data().Campaign->Artifacts) Player().Artifacts[artifact.Name] = 1;
    }
    UndergroundScript& Open() {
        OpenTown();
        Hand.Wait(1);
        Hand.Click("street/underground");
        Hand.Wait(2);
        return dynamic_cast<UndergroundScript&>(*Street().GetOpenScreen());
    }
    bool IsOffered(size_t offer) {
        return dynamic_cast<UndergroundScript&>(*Street().GetOpenScreen()).offers.at(offer - 1)->gameObject->IsActive();
    }
    void Trade(int offer) {
        Hand.Click("offer" + std::to_string(offer) + "/trade");
        Hand.Wait(2);
    }
    Campaign::CampaignData Saved() { return *SavefileHelper::Instance()->LoadCampaign("mine")->CampaignData; }
};

}  // namespace

TEST_CASE("Trades are paid and saved, and don't come back when the market is opened again") {
    CellarGame game;
    game.Player().Artifacts = {{"boot", 1}, {"skull", 2}};
    game.Data().ArtifactMarketOffers = {{"crown", 5000, Sell, false, "artefact_seller_1"},
                                        {"boot", 700, Buy, false, "artefact_seller_2"},
                                        {"boot", 900, Buy, false, "artefact_seller_3"}};
    UndergroundScript& cellar = game.Open();
    CHECK(cellar.collectionCompletion->Text == "2/12");
    game.Hand.Click("offer1/trade");
    game.Hand.Step();
    CHECK(game.Saved().ActivePlayer().Money() == 0);  // the trade is saved before the animation begins
    CHECK(game.Saved().ActivePlayer().Artifacts.at("crown") == 1);
    game.Hand.Wait(2);
    CHECK(cellar.collectionCompletion->Text == "3/12");
    game.Trade(3);
    CHECK(game.Saved().ActivePlayer().Money() == 900);
    CHECK(cellar.purse->money->Text == "¥900");
    for (const bool isNew : {false, true}) {
        CAPTURE(isNew);
        if (isNew) {
            game.Campaigns.LoadCampaign("mine");
            game.Open();
        }
        // The player has sold the only boot, so the other trader who wanted one has left.
        for (const size_t offer : {1u, 2u, 3u}) CHECK_FALSE(game.IsOffered(offer));
        CHECK_FALSE(game.Data().ArtifactMarketOffers[1].Taken);
    }
    CHECK(game.GetLines() == "");
}

TEST_CASE("Players can't buy without enough money, nor break a complete collection") {
    CellarGame game;
    game.FindAll();
    game.Player().Artifacts["mask"] = 2;
    game.Data().ArtifactMarketOffers = {{"crown", 5001, Sell, false, "artefact_seller_1"},
                                        {"boot", 700, Buy, false, "artefact_seller_2"},
                                        {"mask", 900, Buy, false, "artefact_seller_3"}};
    UndergroundScript& cellar = game.Open();
    game.Trade(1);
    game.Trade(2);
    CHECK(cellar.speechBalloonText->Text == Localization::GetString("collection_speech_lastartefact"));
    CHECK(game.Player().Money() == 5000);
    game.Trade(3);
    CHECK(game.Player().Money() == 5900);
    CHECK(ArtifactCollection{game.Data()}.IsComplete());
}

TEST_CASE("A complete cabinet opens the bonus island once") {
    CellarGame game;
    game.FindAll();
    game.Player().Artifacts["crown"] = 0;
    game.Data().ArtifactMarketOffers = {{"crown", 3000, Sell, false, "artefact_seller_4"}};
    UndergroundScript& cellar = game.Open();
    CHECK_FALSE(cellar.bonusIslandButton->GetNode().IsActive());
    game.Trade(1);
    CHECK(AchievementManager::Instance()->HasAchievement("ach_artefacts_all"));
    game.Hand.Click("bonusIslandButton");
    game.Hand.Wait(1);
    Level& level = *LevelScript::Of(*game.App.FindScene("level")).level;
    CHECK(game.Data().IsPlayingBonusIsland);
    while (!level.Data().Done) level.DoTick();
    game.Hand.Wait(3);  // waits until the result is recorded and reported
    game.Scenes.CloseExcerpt();
    game.Hand.Wait(1);
    const auto& town = MainStreet::Of(*game.App.FindScene("town"));
    CHECK_FALSE(town.GetOpenScreen());  // without rivals, the town doesn't compare profits
    CHECK(game.Data().Occasion == 24);
    CHECK_FALSE(ArtifactCollection{game.Data()}.BonusIslandUnlocked());
}

TEST_CASE("The market's keeper speaks about the most important topic") {
    CellarGame game;
    struct Case {
        int Occasion, Found;
        bool HasEstate, HasSailed;
        const char* Speech;
    };
    const int last = game.Data().Campaign->GetMaxOccasions();
    for (const auto& [occasion, found, hasEstate, hasSailed, speech] : {Case{3, 2, false, false, "prospect"},
                                                                        {3, 3, false, false, "prospect_available"},
                                                                        {13, 5, false, false, "prospect_2"},
                                                                        {13, 6, false, false, "prospect_available_2"},
                                                                        {24, 11, false, false, "bonusisland"},
                                                                        {24, 12, true, false, "bonusisland_blocked"},
                                                                        {24, 12, false, false, "bonusisland_available"},
                                                                        {24, 12, false, true, "default"},
                                                                        {last + 1, 3, false, false, "default"}}) {
        CAPTURE(speech);
        game.Data().Occasion = occasion;
        game.Data().BonusIslandPlayed = hasSailed;
        game.Player().CurrentEstateID = hasEstate ? 3 : -1;
        game.Player().Artifacts.clear();
        for (const auto& artifact : game.Data().Campaign->Artifacts) {
            if (std::ssize(game.Player().Artifacts) < found) game.Player().Artifacts[artifact.Name] = 1;
        }
        CHECK(ArtifactCollection{game.Data()}.GetSpeechKey() == "collection_speech_intro_" + std::string(speech));
    }
}
