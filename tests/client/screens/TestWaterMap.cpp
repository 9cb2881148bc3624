#include <cmath>

#include "client/foundation/texts/Localization.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/screens/water/WaterMap.hpp"
#include "engine/audio/Audio.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct WaterGame : TownGame {
    WaterGame() : TownGame("underground") {
        Data().Occasion = 5;
        Player().SetMoney(850);
    }
    WaterMap& Open() {
        OpenTown();
        auto& map = dynamic_cast<WaterMap&>(Street().OpenScreen("screens/water_map"));
        Hand.Wait(2);
        return map;
    }
    void Point(WaterMap& map, size_t estate) {
        Hand.Click(map.map->Find(Data().Estates.at(estate))->GetNode().GetPixelPosition());
        Hand.Step();
    }
    std::optional<CampaignSave> Saved() { return SavefileHelper::Instance()->LoadCampaign("mine"); }
};

}  // namespace

TEST_CASE("Test drills are paid for and saved before the animation, and then show the result") {
    WaterGame game;
    game.Data().Estates[3].WaterSupply = 1 << 20;
    WaterMap& map = game.Open();
    // The second click on an estate cancels its selection.
    for (const size_t estate : {0u, 3u, 0u, 6u, 9u, 12u}) game.Point(map, estate);
    CHECK(map.introText->Text == Localization::GetString("watermap_intro_selected_3"));
    game.Hand.Click("confirmButton");  // the player has exactly enough money
    game.Hand.Step();
    const auto& estates = game.Data().Estates;
    const auto saved = game.Saved();
    CHECK(saved->CampaignData->ActivePlayer().Money() == 0);
    CHECK(saved->CampaignData->EstatesDrilledForWater == std::vector{estates[3].ID, estates[6].ID, estates[9].ID});
    CHECK_FALSE(map.confirmButton->Interactable);
    game.Hand.Wait(3);
    CHECK(map.map->Find(estates[3])->waterAmountIndicator->IsActive());
    CHECK_FALSE(map.map->Find(estates[12])->waterAmountIndicator->IsActive());
    CHECK(map.playerPortrait->money->Text == "¥0");
    CHECK(AchievementManager::Instance()->HasAchievement("ach_water_research"));
    CHECK(map.introText->Text ==
          Localization::GetString("watermap_found_wet") + " " + Localization::GetString("watermap_intro_exhausted"));
    game.Hand.Click("confirmButton");
    game.Hand.Step(2);
    CHECK_FALSE(game.Street().GetOpenScreen());
    CHECK(game.GetLines() == "");
}

TEST_CASE("The drills' sound stops when the player leaves") {
    WaterGame game;
    WaterMap& map = game.Open();
    Engine::Audio& audio = game.App.Audio;
    game.Point(map, 3);
    const Engine::VoiceId before = audio.Play(audio.GetSound("interface/page"));
    game.Hand.Click("confirmButton");
    game.Hand.Step(2);
    const Engine::VoiceId after = audio.Play(audio.GetSound("interface/page"));
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Wait(20);
    for (Engine::VoiceId voice = before; voice <= after; ++voice) CHECK_FALSE(audio.IsPlaying(voice));
}

TEST_CASE("Test drills can't be bought without money, for known land, or for future provinces") {
    WaterGame game;
    game.Player().SetMoney(349);
    game.Data().Estates[0].Occasion = 2;
    game.Data().EstatesDrilledForWater = {game.Data().Estates[3].ID};
    WaterMap& map = game.Open();
    const auto far = std::ranges::find(game.Data().Estates, "cliffs", &Campaign::Estate::Province);
    for (const Campaign::Estate* estate : {&game.Data().Estates[0], &game.Data().Estates[3], &*far}) {
        map.ClickEstate(*map.map->Find(*estate));
        CHECK(map.introText->Text == Localization::GetString("watermap_intro_default"));
    }
    game.Point(map, 6);
    CHECK(map.confirmButton->Interactable);
    game.Point(map, 9);
    CHECK_FALSE(map.confirmButton->Interactable);
    map.ConfirmDrilling();
    CHECK(game.Player().Money() == 349);
}

TEST_CASE("Each of a year's drills has its own price, rounded down after the discount") {
    WaterGame game;
    auto definition = std::make_shared<Campaign::Campaign>(*game.Data().Campaign);
    definition->WaterTestDrillPrices = {100, 251, 503};
    definition->WaterTestDrillPriceMultiplier = Fix32(1.5);
    game.Data().Campaign = definition;
    game.Data().TimesDrilledForWaterThisOccasion = 1;
    CHECK(WaterTests{game.Data()}.GetCost(2) == 376 + 754);
}

TEST_CASE("After a sale, all pawns stand on their own land") {
    WaterGame game;
    size_t next = 3;
    for (auto& tenant : game.Data().Tenants) {
        auto& estate = game.Data().Estates.at(next++);
        estate.Occasion = game.Data().Occasion;
        estate.TenantName = tenant.Name;
        tenant.CurrentEstateID = estate.ID;
    }
    WaterMap& map = game.Open();
    const auto pawns = map.GetNode().GetAllBelow<Pawn>();
    REQUIRE(pawns.size() == game.Data().Tenants.size());
    for (size_t i = 0; i < pawns.size(); ++i) {
        const auto* estate = game.Data().Tenants[i].GetCurrentEstate(game.Data());
        const auto foot = pawns[i]->GetNode().GetPixelPosition();
        const auto land = map.map->Find(*estate)->GetNode().GetPixelPosition();
        CHECK(std::hypot(foot.X - land.X, foot.Y - land.Y) < 1);  // the pawn must stay on its land if the map moves
    }
    CHECK(game.GetLines() == "");
}
