#include <doctest/doctest.h>

#include "client/app/SceneSwitcher.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/level/LevelScript.hpp"
#include "core/level/Json.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Panels : ClientGame {
    explicit Panels(const std::function<void(LevelConfig&)>& change = {}) {
        LevelGenInput input;
        input.Seed = 7;
        input.StartingMoney = 5000;
        input.OilSupply = 20000;
        input.Province = "fertile";
        input.Artifact = "crown";
        SceneSwitcher::Instance()->LevelGenInput = input;
        auto rules = FromJson<LevelConfig>(App.Resources.GetText("rules/Configs/level/classic"));
        if (change) change(rules);
        SceneSwitcher::Instance()->LevelConfig = rules;
        Scene = &SceneSwitcher::Instance()->LoadLevel();
        Hand.Wait(0.5f);
    }
    Level& TheLevel() { return *LevelScript::Of(*Scene).level; }
    std::vector<UICompanyScript*> Buyers() { return Scene->GetRoot().GetAllBelow<UICompanyScript>(); }
    Engine::Scene* Scene = nullptr;
};

}  // namespace

TEST_CASE("Wagons go to a buyer by his buttons and his wheel, which has a place for none and for all") {
    Panels game;
    for (int i = 0; i < 3; ++i) game.TheLevel().BuyWagon(Fix32(20 * i));
    game.Hand.Wait(0.5f);
    UICompanyScript& buyer = *game.Buyers().at(1);
    CHECK(buyer.wagonWheel->GetCount() == 4);
    const int before = game.TheLevel().WagonsOperating(buyer.Shown());
    REQUIRE(before < 3);
    buyer.wagonUp->Pressed.Raise(*buyer.wagonUp, {});
    CHECK(game.TheLevel().WagonsOperating(buyer.Shown()) == before + 1);
    game.Hand.Wait(0.5f);
    buyer.wagonWheel->Started.Raise(*buyer.wagonWheel, before + 1);
    buyer.wagonWheel->TurnTo(0);
    int fewest = 3;  // those set free look for work anew
    for (int i = 0; i < 60; ++i) {
        game.Hand.Step();
        fewest = std::min(fewest, game.TheLevel().WagonsOperating(buyer.Shown()));
    }
    CHECK(fewest == 0);
    CHECK_FALSE(buyer.IsDragging());
    // As long as a button is held: 1, 5, 16 and 81 steps.
    CHECK(UICompanyScript::WagonAssignedAfterTime(0) == 1);
    CHECK(UICompanyScript::WagonAssignedAfterTime(0.5f) == 5);
    CHECK(UICompanyScript::WagonAssignedAfterTime(2) == 81);
    CHECK(UICompanyScript::GetPriceText(Fix32(1239) / Fix32(1000)) == "¥1.23");
}

TEST_CASE("A buyer's offer follows the months, is taken once and locks the other buyer") {
    Panels game([](LevelConfig& rules) {
        rules.CompanyDealStart = Fix32(900);
        rules.CompanyDealReduction = Fix32(100);
    });
    const double money = game.TheLevel().Data().Money.Double();
    game.Hand.Click("level/deal");
    game.Hand.Wait(4);
    GuyManager& guys = GuyManager::Of(*game.Scene);
    REQUIRE(guys.IsPanelOpen());
    CHECK(guys.guyPanel->Dialog->Text.find("¥900") != std::string::npos);
    LevelScript::Of(*game.Scene).SkipTo(800);  // February
    game.Hand.Step();
    CHECK(guys.guyPanel->Dialog->Text.find("¥800") != std::string::npos);
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    CHECK(game.TheLevel().Data().Money.Double() == doctest::Approx(money + 800));
    CHECK_FALSE(guys.IsPanelOpen());
    int locked = 0;
    for (UICompanyScript* buyer : game.Buyers()) locked += buyer->lockedImage->IsActive();
    CHECK(locked == 1);
    CHECK(game.Scene->GetRoot().FindAll("deal").empty());
}

TEST_CASE("An offer that expires takes its dialog along") {
    Panels game([](LevelConfig& rules) {
        rules.CompanyDealStart = Fix32(100);
        rules.CompanyDealReduction = Fix32(100);
    });
    game.Hand.Click("level/deal");
    game.Hand.Wait(4);
    REQUIRE(GuyManager::Of(*game.Scene).IsPanelOpen());
    LevelScript::Of(*game.Scene).SkipTo(800);
    game.Hand.Step(2);
    CHECK_FALSE(GuyManager::Of(*game.Scene).IsPanelOpen());
}

TEST_CASE("People speak one after the other; a pausing dialog holds the game, and some wait to the last") {
    Panels game;
    GuyManager& guys = GuyManager::Of(*game.Scene);
    std::string order;
    const auto say = [&](const char* who, const char* what, bool last) {
        GuyDialog dialog(who, {-70, 0}, {-50, 0});
        dialog.Dialog = what;
        dialog.HasOkButton = dialog.PauseGame = true;
        dialog.AlwayLast = last;
        dialog.OnOpenCallback = [&order, what] { order += what; };
        guys.QueueGuyDialog(std::move(dialog));
    };
    say("mayor", "a", false);
    say("fred", "b", true);
    say("mayor", "c", false);
    say("mayor", "c", false);  // waits already
    for (int i = 0; i < 3; ++i) {
        game.Hand.Wait(5);
        CHECK(game.Scene->IsPaused());
        game.Hand.Click("okButton");
        game.Hand.Step();
        CHECK_FALSE(game.Scene->IsPaused());
    }
    game.Hand.Wait(5);
    CHECK(order == "acb");
    CHECK_FALSE(guys.HasActivePanel());
    CHECK_THROWS(say("nobody", "d", false));
}

TEST_CASE("A found artefact leaves the ground with a pop") {
    Panels game;
    REQUIRE(game.TheLevel().Data().Artifacts.Count() == 1);
    LevelArtifact& crown = game.TheLevel().Data().Artifacts[0];
    crown.ArtifactPickedUp.Raise(game.TheLevel(), {crown});
    game.Hand.Step(2);
    CHECK(game.Scene->GetRoot().FindAll("artifact").empty());
    CHECK(game.TakeLines("Missing sprite") == 0);
}
