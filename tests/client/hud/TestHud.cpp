#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <functional>
#include <random>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "client/app/LevelOptions.hpp"
#include "client/app/TimeManager.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/hud/menus/FinanceMenu.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/hud/upgrades/OfferButton.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/Test.hpp"
#include "tests/client/LevelGame.hpp"
#include "tools/gallery/game/level/School.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
using Engine::Key;
using Engine::Vec2;

namespace {

struct Placing : LevelGame {
    explicit Placing(bool isDeep = false) {
        LevelConfig& rules = Scenes.HandOver.LevelConfig.emplace(GetUsualRules(isDeep));
        rules.MolePrice = Fix32(40);
        rules.ScannerBasePrice = Fix32(60);
        rules.WagonHerd = Fix32(2);
        if (isDeep) Scenes.HandOver.DeepModeLevelGenInput = MakeDeepModeInput(7);
        Scenes.HandOver.LevelGenInput = SomeLand();
        Scenes.HandOver.TenantLevelInput = TenantLevelInput{1};
        OpenLevel();
    }
    bool IsPlacing() { return PlacementMode::Of(*Scene).IsActive(); }
};

}  // namespace

TEST_CASE("All buttons are large enough for a finger") {
    Placing game;
    game.TheLevel().BuyRig(Fix32(0));
    game.TheLevel().BuySilo(Fix32(150));
    game.Hand.Step(3);
    MenuListener& menus = MenuListener::Of(*game.Scene);
    const float screenUnit = game.Hand.Find("hud").GetTransform().X.X;
    constexpr float WorldUnit = 1 / 16.f;  // the scale of world objects while the whole land is visible
    const auto check = [&] {
        game.Hand.Step();
        for (const Engine::Button* button : game.Scene->GetRoot().GetAllBelow<Engine::Button>()) {
            const Engine::Node& node = button->GetNode();
            // A buyer's buttons are as large as his plot allows, because the land beside it must stay free.
            if (!node.IsActiveInScene() || node.GetParent()->GetId() == "controls") continue;
            const float unit = node.GetSpace() == Engine::Space::Screen ? screenUnit : WorldUnit;
            const Vec2 size = button->GetHitRect().Size() * (node.GetTransform().X.X / unit);
            CAPTURE(node.GetPath());
            CAPTURE(size.X);
            CAPTURE(size.Y);
            CHECK(std::min(size.X, size.Y) >= 99.9f);
        }
    };
    check();
    for (size_t i = 0; i < menus.GetNode().ChildCount(); ++i) {
        menus.OpenMenu(menus.GetNode().GetChild(i).GetId());
        check();
        menus.CloseAll();
    }
}

TEST_CASE("Hovering over a button shows its name and key") {
    Placing game;
    game.Hand.Move(game.Hand.FindVisibleCentre("buyRig"));
    game.Hand.Wait(0.2f);
    const Engine::Node& tip = *game.App.GetOverlay().Find("buttonTip/tip");
    const auto says = [&] {
        const auto text = [&](const char* id) { return tip.Find<Engine::Label>(id)->Text; };
        return tip.IsActive() ? text("name") + "|" + text("key") : "";
    };
    CHECK(says() == "");
    game.Hand.Wait(0.3f);
    CHECK(says() == "Rig: brings up oil. Pipes start below it|R");
    // The tooltip stays visible while the pointer moves to the next button.
    const Engine::PixelPoint from = game.Hand.FindVisibleCentre("buyRig"), to = game.Hand.FindVisibleCentre("buySilo");
    for (int i = 0; i <= 10; ++i) {
        game.Hand.Move({from.X + (to.X - from.X) * static_cast<float>(i) / 10, from.Y});
        CHECK(says() != "");
    }
    CHECK(says() == "Silo: stores oil until prices are better|S");
    game.Hand.Click("buySilo");
    game.Hand.Wait(1);
    CHECK(says() == "");
    // Buys wagons until the limit is reached. The tooltip of the disabled button must then explain this.
    while (!WagonLimitReached(game.TheLevel().Data(), game.TheLevel().Config())) game.TheLevel().BuyWagon(Fix32(0));
    game.Hand.Move(game.Hand.FindVisibleCentre("buyWagon"));
    game.Hand.Wait(0.5f);
    CHECK(says() == "No more wagons to be had|W");
    game.Hand.Press(game.Hand.FindVisibleCentre("buyRig"), 1);
    game.Hand.Wait(1);
    CHECK(says() == "");
}

TEST_CASE("The mouse magnifier doesn't cover buyers and prices") {
    Placing game;
    game.Hand.Click("buyMole");
    const Engine::Node& scope = game.Hand.Find("hud/inset").GetChild(0);
    for (const Vec2 place : {Vec2{0, -2}, Vec2{-50, -2}, Vec2{50, -8}, Vec2{10, -14}}) {
        const Engine::PixelPoint mouse = game.Hand.ToPixels(place);
        game.Hand.Move(mouse);
        REQUIRE(scope.IsActive());
        const Engine::Rect covered = scope.GetTransform().Around(scope.GetRect());
        CHECK(covered.Max.Y <= game.Hand.ToPixels({0, 0}).Y + 1);
        CHECK(!covered.Contains({mouse.X, mouse.Y}));
        game.Hand.Type(Key::Escape);
        game.Hand.Click("buyMole");
    }
}

TEST_CASE("An explosion only shakes the picture, so clicks still hit what the player means") {
    Placing game;
    game.Hand.Click("buyRig");
    const Engine::PixelPoint at = game.Hand.ToPixels({10, 0});
    game.Hand.Move(at);
    const Engine::Node& held = *game.Scene->Find("placement");
    const Engine::Camera& camera = *game.Scene->GetMainCamera();
    CameraController::Of(*game.Scene).ScreenShake(20);
    float shaken = 0;
    for (int i = 0; i < 10; ++i) {
        game.Hand.Step();
        shaken = std::max(shaken, camera.PictureOffset.Length());
        CHECK(held.GetPosition().X == doctest::Approx(10).epsilon(0.01));
        CHECK(game.Hand.ToPixels({10, 0}).X == at.X);
    }
    CHECK(shaken > 3);
    game.Hand.Press(at);
    game.Hand.Release(at);
    REQUIRE(game.Data().Rigs.Count() == 1);
    CHECK(game.ToWorld({game.Data().Rigs[0].Position, Fix32(0)}).X == doctest::Approx(10).epsilon(0.01));
    game.Hand.Wait(0.5f);
    CHECK(camera.PictureOffset == Vec2{});
}

TEST_CASE("A placement can be cancelled in every way without a purchase") {
    Placing game;
    const Engine::PixelPoint ground = game.Hand.ToPixels({10, -10});
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"a second click", [&] { game.Hand.Click("buyMole"); }},
        {"the key again", [&] { game.Hand.Type(Key::M); }},
        {"Escape", [&] { game.Hand.Type(Key::Escape); }},
        {"the right button", [&] { game.Hand.Type(Key::MouseRight); }},
        {"opening the finance menu",
         [&] {
             game.Hand.Click("money");
             CHECK(MenuListener::Of(*game.Scene).AnyMenuOpen());
             game.Hand.Click("close");
         }},
        {"fast-forwarding",
         [&] {
             game.Hand.Wait(0.5f);  // clicks are ignored just after the bank has closed
             game.Hand.Press(game.Hand.FindVisibleCentre("fastForward"));
             game.Hand.Step(2);
             CHECK(LevelScript::Of(*game.Scene).isFastForwarding);
             game.Hand.Release(game.Hand.FindVisibleCentre("fastForward"));
         }},
        {"dropping the object on the cancel button",
         [&] {
             game.Hand.Press(ground);
             game.Hand.Wait(0.5f);
             const Engine::PixelPoint target = game.Hand.FindVisibleCentre("cancelPlacement");
             game.Hand.Move(target);
             game.Hand.Release(target);
         }},
    };
    for (const auto& [name, end] : ways) {
        CAPTURE(name);
        game.Hand.Type(Key::M);
        REQUIRE(game.IsPlacing());
        end();
        game.Hand.Step(2);
        CHECK_FALSE(game.IsPlacing());
        CHECK_FALSE(game.Scene->IsPaused());
        CHECK(game.Data().Moles.Empty());
        CHECK_THROWS(game.Hand.Find("cancelPlacement"));
    }
    // Selecting another tool replaces the current one immediately.
    game.Hand.Type(Key::M);
    game.Hand.Type(Key::R);
    game.Hand.Click(Vec2{0, 1});
    CHECK(game.Data().Rigs.Count() == 1);
    CHECK(game.Data().Moles.Empty());
    CHECK_FALSE(game.IsPlacing());
}

TEST_CASE("Pipes and moles that follow each other without a pause all count") {
    Placing game;
    const Engine::PixelPoint foot =
        game.Hand.ToPixels(game.ToWorld(game.TheLevel().BuyRig(Fix32(0))->Elbow().Position));
    game.Hand.Wait(1);
    for (const float aside : {-90.f, 0.f, 90.f}) game.Hand.Drag(foot, foot + Engine::PixelPoint{aside, -110});
    CHECK(game.Data().Pipes.Count() == 3);
    for (const float place : {20.f, 25.f, 30.f, 35.f, 40.f}) {
        game.Hand.Click("buyMole");
        game.Hand.Click(game.Hand.ToPixels({place, -8}));
    }
    CHECK(game.Data().Moles.Count() == 5);
    game.Hand.Click(game.Hand.ToPixels({30, -14}));
    CHECK(HintBalloon::Of(*game.Scene).words->Text.starts_with("Your hands are empty."));
}

TEST_CASE("An object dragged from the toolbar is placed where it is released, and stays selected above the toolbar") {
    struct Case {
        const char* Button;
        Vec2 Place;
        std::function<int(const LevelData&)> Count;
    };
    for (const auto& [button, place, count] :
         {Case{"buyRig", {0, 2}, [](const LevelData& land) { return land.Rigs.Count(); }},
          Case{"buySilo", {0, 2}, [](const LevelData& land) { return land.Silos.Count(); }},
          Case{"buyWagon", {0, 2}, [](const LevelData& land) { return land.Wagons.Count(); }},
          Case{"buyDowser", {0, 2}, [](const LevelData& land) { return land.Dowsers.Count(); }},
          Case{"buyMole", {0, -10}, [](const LevelData& land) { return land.Moles.Count(); }},
          Case{"buyScanner", {0, -10}, [](const LevelData& land) { return static_cast<int>(land.Scanners.size()); }}}) {
        CAPTURE(button);
        Placing game;
        const Engine::PixelPoint from = game.Hand.FindVisibleCentre(button);
        const int before = count(game.Data());
        game.Hand.Drag(from, from + Engine::PixelPoint{0, -14});
        CHECK(game.IsPlacing());
        CHECK(count(game.Data()) == before);
        game.Hand.Type(Key::Escape);
        game.Hand.Drag(from, game.Hand.ToPixels(place));
        CHECK(count(game.Data()) == before + 1);
    }
}

TEST_CASE("A buyer's counter stands over his own plot; everything beside it is land, even with a wagon in hand") {
    for (const int side : {0, 1}) {
        CAPTURE(side);
        Placing game;
        game.Hand.Wait(0.5f);
        const auto buyers = game.Scene->GetRoot().GetAllBelow<UICompanyScript>();
        const UICompanyScript& counter = *buyers[static_cast<size_t>(side)];
        const LevelConfig& rules = game.TheLevel().Config();
        const float inwards = side == 0 ? 1.f : -1.f, plot = game.ToWorld({rules.CompanyHalfWidth, Fix32::Zero()}).X;
        const Vec2 number = counter.wagonWheel->GetNode().GetWorldPosition();
        const auto press = [&](const char* tool, float away) {
            game.Hand.Click(tool);
            game.Hand.Click(number + Vec2{inwards * away, 0});
        };
        press("buyWagon", plot + 0.3f);
        CHECK(game.Data().Wagons.Count() == 1);
        press("buyRig", plot + game.ToWorld({rules.RigHalfWidth, Fix32::Zero()}).X + 0.3f);
        CHECK(game.Data().Rigs.Count() == 1);
        game.Hand.Wait(1);
        const auto count = [&] { return WagonsOperating(game.Data(), counter.Shown()); };
        const int before = count();
        game.Hand.Click((before > 0 ? counter.wagonDown : counter.wagonUp)->GetNode().GetWorldPosition());
        CHECK(count() == (before > 0 ? before - 1 : 1));
        // The tools and signs of the rig next door must leave the number free.
        CHECK(game.App.Pointers.FindAt(game.Hand.ToPixels(number)) == counter.wagonWheel.Get());
    }
}

TEST_CASE("A quick press with a new tool counts where a button has just given way to it") {
    Placing game;
    const Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    game.Hand.Wait(1);
    const auto rows = game.Scene->GetRoot().GetAllBelow<OfferButton>();
    const auto gauge = std::ranges::find_if(rows, [&](const OfferButton* one) {
        return one->GetNode().IsActiveInScene() &&
               std::abs(one->GetNode().GetWorldPosition().X - game.ToWorld({rig.Position, Fix32()}).X) < 5;
    });
    REQUIRE(gauge != rows.end());
    const auto press = [&](const char* tool, Engine::PixelPoint place) {
        game.Hand.Click(tool);
        game.Hand.Wait(0.1f);
        game.Hand.Press(place);
        game.Hand.Release(place);
    };
    press("buyWagon", *game.App.Pointers.FindVisibleCentre((*gauge)->GetNode()));
    CHECK(WagonCount(game.Data()) == 1);
}

TEST_CASE("Fast-forwarding ends when its button is hidden or released") {
    Placing game;
    game.Hand.Wait(0.5f);
    game.Hand.Press(game.Hand.FindVisibleCentre("fastForward"));
    game.Hand.Step(2);
    CHECK(game.Script().isFastForwarding);
    game.Hand.Find("fastForward").SetActive(false);  // a lesson may hide the button while the player holds it
    game.Hand.Step();
    CHECK_FALSE(game.Script().isFastForwarding);
}

TEST_CASE("Pinching or releasing over a button doesn't place anything") {
    Placing game;
    game.Hand.Type(Key::M);
    const Engine::PixelPoint left = game.Hand.ToPixels({-10, -10}), right = game.Hand.ToPixels({10, -10});
    game.Hand.Press(left, 1);
    game.Hand.Press(right, 2);
    game.Hand.Move(right + Engine::PixelPoint{40, 0}, 2);
    game.Hand.Release(left, 1);
    game.Hand.Release(right, 2);
    CHECK(game.Data().Moles.Empty());
    CHECK(game.IsPlacing());
    game.Hand.Press(left, 1);
    game.Hand.Release(left, 1);
    CHECK(game.Data().Moles.Count() == 1);
    // Zooms in as far as possible, so that there is ground behind all buttons.
    CameraController::Of(*game.Scene).ZoomIn({0, -30});
    game.Hand.Wait(1.2f);
    game.Hand.Type(Key::M);
    REQUIRE(game.IsPlacing());
    game.Hand.Press(game.Hand.ToPixels({0, -30}), 1);
    const Engine::PixelPoint button = game.Hand.FindVisibleCentre("money");
    game.Hand.Move(button, 1);
    game.Hand.Release(button, 1);
    CHECK(game.Data().Moles.Count() == 1);
}

TEST_CASE("The pause key and Escape open and close the same menu") {
    Placing game;
    const MenuListener& menus = MenuListener::Of(*game.Scene);
    for (const Key key : {Key::Space, Key::Escape}) {
        CAPTURE(static_cast<int>(key));
        game.Hand.Type(key);
        game.Hand.Step(2);
        CHECK(game.Hand.Find("pauseMenu").IsActiveInScene());
        CHECK(game.Scene->IsPaused());
        game.Hand.Type(Key::R);
        CHECK_FALSE(game.IsPlacing());
        game.Hand.Type(key);
        game.Hand.Step(2);
        CHECK_FALSE(menus.AnyMenuOpen());
        CHECK_FALSE(game.Scene->IsPaused());
    }
    // Space and Escape only cancel the placement, however long the key is held.
    for (const Key key : {Key::Space, Key::Escape}) {
        game.Hand.Type(Key::R);
        REQUIRE(game.IsPlacing());
        game.Hand.Hold(key, true);
        game.Hand.Step(10);
        game.Hand.Hold(key, false);
        game.Hand.Step(2);
        CHECK_FALSE(game.IsPlacing());
        CHECK_FALSE(menus.AnyMenuOpen());
    }
    // If the player leaves the bank with an unconfirmed amount, the game asks for confirmation.
    game.Hand.Type(Key::F);
    game.Hand.Click("buttonIncreaseLoan");
    game.Hand.Type(Key::Escape);
    game.Hand.Step(2);
    CHECK(game.Hand.Find("financeMenu").IsActiveInScene());
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    CHECK(game.Data().Debt.Double() == 250);
    CHECK_FALSE(menus.AnyMenuOpen());
    // The finger may be lifted outside the window, where the game doesn't notice it.
    game.Hand.Press(game.Hand.FindVisibleCentre("fastForward"));
    game.App.Screen.HasFocus = false;
    game.Hand.Step(3);
    CHECK(game.Hand.Find("pauseMenu").IsActiveInScene());
    game.Hand.Type(Key::Space);
    game.Hand.Step(3);
    CHECK_FALSE(LevelScript::Of(*game.Scene).isFastForwarding);
    // Pausing in another way opens the menu as well, and continuing closes it. A speech stops the clock without a menu.
    TimeManager& time = TimeManager::Of(*game.Scene);
    {
        const auto speech = time.HoldWorld();
        CHECK_FALSE(menus.AnyMenuOpen());
    }
    for (const bool pauses : {true, false, true}) {
        time.TogglePause();
        game.Hand.Step(2);
        CHECK(menus.AnyMenuOpen() == pauses);
        CHECK(game.Scene->IsPaused() == pauses);
    }
    game.Hand.Type(Key::Escape);
    game.Hand.Step(2);
    CHECK_FALSE(game.Scene->IsPaused());
    // In lessons, the selected tool stays in hand behind the menu.
    const auto lesson = LessonLocks::Of(*game.Scene).Hold({.Saving = true});
    game.Hand.Type(Key::R);
    time.TogglePause();
    game.Hand.Step(2);
    REQUIRE(menus.AnyMenuOpen());
    game.Hand.Type(Key::Escape);
    game.Hand.Step(2);
    CHECK_FALSE(menus.AnyMenuOpen());
    CHECK(game.IsPlacing());
}

TEST_CASE("A level can be left from the pause menu; in online games it says that the others are waiting") {
    for (const bool isOnline : {true, false}) {
        CAPTURE(isOnline);
        LevelGame game;
        if (isOnline) game.Scenes.HandOver.Kind = {GameType::OnlineGame};
        game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
        game.OpenLevel();
        MenuListener::Of(*game.Scene).OpenMenu("pauseMenu");
        game.Hand.Step(2);
        const Engine::Node& menu = game.Hand.Find("pauseMenu");
        CHECK(menu.Find("landIsKept")->IsActive() == isOnline);
        CHECK(menu.Find("saveAndQuit")->IsActive());
    }
}

TEST_CASE("Leaving during a lesson restarts it later; after the lesson, leaving saves the level") {
    LevelGame game;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    const auto read = [&] {
        MenuListener::Of(*game.Scene).OpenMenu("pauseMenu");
        game.Hand.Step(2);
        const std::string text = game.Hand.Find("saveAndQuit/label").Require<Engine::Label>().Text;
        MenuListener::Of(*game.Scene).CloseAll();
        game.Hand.Step(2);
        return text;
    };
    LessonLocks::Held lesson = LessonLocks::Of(*game.Scene).Hold({.Saving = true});
    CHECK(read() == "Leave (lesson restarts)");
    MenuListener::Of(*game.Scene).OpenMenu("pauseMenu");
    game.Hand.Step(2);
    game.Hand.Click("saveAndQuit");
    game.Hand.Step(2);
    game.Hand.Click("cancelButton");  // answers the confirmation that was opened by the click above
    game.Hand.Step(2);
    REQUIRE(game.App.FindScene("level"));
    MenuListener::Of(*game.Scene).CloseAll();
    lesson.reset();
    CHECK(read() == "Save and leave");
}

TEST_CASE("Holding + in a level's bank raises the amount until the button is released") {
    Placing game;
    MenuListener::Of(*game.Scene).OpenMenu("financeMenu");
    game.Hand.Wait(1);  // clicks are ignored just after a menu has opened
    const int& loans = game.Scene->GetRoot().GetAllBelow<FinanceMenu>().front()->PendingLoans;
    const Engine::PixelPoint more = game.Hand.FindVisibleCentre("buttonIncreaseLoan");
    game.Hand.Press(more);
    game.Hand.Wait(2);
    const int held = loans;
    CHECK(held > 5);
    CHECK(held < 20);  // slow enough to stop at an amount
    game.Hand.Release(more);
    game.Hand.Wait(1);
    CHECK(loans == held);
    game.Hand.Click("buttonDecreaseLoan");
    CHECK(loans == held - 1);
}

TEST_CASE("In a level, the bank shows the debts from town") {
    LevelGame game;
    game.Scene = &SchoolYear{3}.Open();
    CampaignManager::Instance()->CampaignData()->ActivePlayer().LoanUnits = 1;
    MenuListener::Of(*game.Scene).OpenMenu("financeMenu");
    game.Hand.Step(2);
    const std::string& debt = game.Hand.Find("textTotalLoan").Require<Engine::Label>().Text;
    CHECK(debt.starts_with("Debt here: ¥0. In town: ¥"));
    CHECK_FALSE(debt.ends_with("¥0"));
}

TEST_CASE("Before land is returned, the player learns which loan is due then, and what is left") {
    for (const int loans : {1, 20}) {
        CAPTURE(loans);
        LevelGame game;
        game.Scene = &SchoolYear{3}.Open();
        const Campaign::CampaignData& campaign = *CampaignManager::Instance()->CampaignData();
        Campaign::TenantData& player = CampaignManager::Instance()->CampaignData()->ActivePlayer();
        player.SetMoney(5000);
        player.LoanUnits = loans;
        const std::string debt = FormatPrice(campaign.GetTenantDebt(player));
        MenuListener::Of(*game.Scene).OpenMenu("pauseMenu");
        game.Hand.Wait(1);
        game.Hand.Click("endLevel");
        game.Hand.Step(2);
        const std::string question = game.Hand.Find("noHeaderBodyText").Require<Engine::Label>().Text;
        CAPTURE(question);
        CHECK(question.find(debt) != std::string::npos);
        game.Hand.Click("okButton");
        game.Hand.Step(2);
        while (!game.Data().Done) game.TheLevel().DoTick();
        const int left = player.Money();
        CHECK((left < 0) == (loans > 1));
        const std::string told = left < 0 ? FormatPrice(-left) + " short" : "leaves you " + FormatMoney(left);
        CHECK(question.find(told) != std::string::npos);
    }
}

TEST_CASE("The game asks before land is returned") {
    Placing game;
    game.Hand.Type(Key::Escape);
    game.Hand.Step(2);
    game.Hand.Move(game.Hand.FindVisibleCentre("endLevel"));
    game.Hand.Wait(0.6f);
    CHECK(game.App.GetOverlay().Find("buttonTip/tip")->IsActive());
    game.Hand.Click("endLevel");
    game.Hand.Step(2);
    game.Hand.Type(Key::Space);  // the space key must not answer the confirmation
    game.Hand.Step(2);
    CHECK(game.Hand.Find("pauseMenu").IsActiveInScene());
    const auto question = [&] { return game.Hand.Find("noHeaderBodyText").Require<Engine::Label>().Text; };
    CHECK(question().find("fine") == std::string::npos);
    game.Hand.Click("cancelButton");
    game.Hand.Step(2);
    CHECK(game.Data().LastMonth == 12);
    LevelScript::Of(*game.Scene).level->Stats->SpillageFine = Fix64(120);
    game.Hand.Click("endLevel");
    game.Hand.Step(2);
    CHECK(question().find("¥120") != std::string::npos);
    game.Hand.Click("cancelButton");
    game.Hand.Step(2);
    game.Hand.Click("endLevel");
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    CHECK(game.Data().LastMonth == 1);
    CHECK_FALSE(game.Scene->IsPaused());
}

TEST_CASE("Wagons can be bought up to the maximum, and the price is animated") {
    Placing game;
    const auto& money = game.Hand.Find("moneyDisplay").Require<MoneyCounterDisplay>();
    CHECK(money.GetText() == "¥5000");
    game.Hand.Type(Key::W);
    game.Hand.Click(Vec2{-10, 1});
    CHECK(game.IsPlacing());
    game.Hand.Click(Vec2{10, 1});
    game.Hand.Step(2);
    CHECK(game.Data().Wagons.Count() == 2);
    CHECK_FALSE(game.IsPlacing());
    game.Hand.Type(Key::W);
    CHECK_FALSE(game.IsPlacing());
    game.Hand.Wait(2);
    CHECK(game.Data().Money < Fix32(5000));
    CHECK(money.GetText() == "¥" + FormatDigits(game.Data().Money.Double()));
}

TEST_CASE("Clicks that continue after the last purchase explain the limit instead of zooming") {
    for (const auto& [tool, clicks, explanation] :
         {std::tuple{Key::W, 12, "No more wagons"}, {Key::M, 12, "Your hands are empty."}, {Key::S, 2, ""}}) {
        CAPTURE(explanation);
        Placing game;
        game.Hand.Type(tool);
        for (int i = 0; i < clicks; ++i) {
            game.Hand.Click(Vec2{10, tool == Key::M ? -20.f : 1.f});
            game.Hand.Step(i % 4);  // people don't click at regular intervals
            CHECK_FALSE(CameraController::Of(*game.Scene).isZoomedIn);
        }
        CHECK(HintBalloon::Of(*game.Scene).words->Text.starts_with(explanation));
    }
    Placing deep(true);
    deep.Data().OwnedRigs = 1;
    deep.Hand.Type(Key::R);
    for (const float place : {-20.f, 20.f}) deep.Hand.Click(Vec2{place, 1});
    CHECK(deep.Data().OwnedRigs == 0);
    CHECK_FALSE(HintBalloon::Of(*deep.Scene).IsShown());  // the button's number already says that no rig is left
}

TEST_CASE("The edge of the screen warns of a spilling rig until the problem is solved") {
    Placing game;
    Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    const auto warns = [&](int oil) {
        rig.Supply.Oil = Fix64(oil);
        game.Hand.Wait(0.5f);
        return game.Hand.Find("spillageScreen").Find("gradients")->IsActive();
    };
    CHECK_FALSE(warns(0));
    CHECK(warns(10000));
    CHECK_FALSE(warns(0));
}

TEST_CASE("If the disk is full, the player stays in the level") {
    Placing game;
    std::filesystem::remove_all(game.UserFolder);
    std::ofstream(game.UserFolder) << "no folder";
    game.Hand.Type(Key::Space);
    game.Hand.Click("saveAndQuit");
    CHECK(game.App.IsRunning());
    game.Hand.Click("cancelButton");
    game.Hand.Click("resume");
    CHECK_FALSE(game.Scene->IsPaused());
    CHECK(SavefileHelper::Instance()->HasFailedWrites());
    std::filesystem::remove(game.UserFolder);
}

TEST_CASE("A level that can't continue leads the player out") {
    Placing game;
    Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    game.TheLevel().BuyPipe(rig.Elbow(), {0, 30});
    const auto fault = game.Data().Pipes[0].EndElbow().ElbowFinished.Subscribe(
        [](Elbow&, const EventArgs::ElbowEventArgs&) { throw std::runtime_error("a fault"); });
    const Engine::Handle<Engine::Scene> broken = game.Scene;
    game.Hand.Wait(20);
    CHECK(game.TakeLines("a fault") == 1);
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    CHECK_FALSE(broken);
}

TEST_CASE("The dynamite button is visible without a charge if the campaign sells dynamite") {
    for (const int later : {-1, 0}) {
        Placing game;
        CampaignManager& campaigns = *CampaignManager::Instance();
        campaigns.StartCampaign(campaigns.FindCampaign("underground"), 7, "");
        campaigns.CampaignData()->Occasion = campaigns.Campaign()->StartingDynamiteOfferOccasion + later;
        campaigns.CampaignData()->ActivePlayer().CurrentEstateID = 0;
        SceneSwitcher::Instance()->Reset({GameType::Campaign});
        game.Scene = &SceneSwitcher::Instance()->LoadLevel();
        game.Hand.Step(3);
        const Engine::Node& button = *game.Scene->Find("hud/buyDynamite");
        CHECK(button.IsActiveInScene() == (later == 0));
        CHECK_FALSE((button.IsActiveInScene() && button.Require<Engine::Button>().Interactable));
    }
}

TEST_CASE("While watching a replay the player can only leave") {
    Placing game;
    game.TheLevel().BuyWagon(Fix32(0));
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.HandOver.Watch(game.TheLevel().Replay->Commands, Level::LATEST_REPLAY_VERSION);
    scenes.HandOver.LevelConfig = game.TheLevel().Config();
    scenes.LoadLevel();
    game.Hand.Step(3);
    game.Hand.Type(Key::Space);
    for (const char* id : {"saveAndQuit", "endLevel"}) CHECK_THROWS(game.Hand.Find(id));
    game.Hand.Click("exitReplay");
    game.Hand.Step(3);
    CHECK(scenes.HasReplay());  // shows the finale first
    game.Hand.Wait(12);
    CHECK_FALSE(scenes.HasReplay());
    CHECK_FALSE(game.App.FindScene(SceneNames::ExcerptSceneName));
}

TEST_CASE("Random clicks don't break anything") {
    bool isDeep = false;
    SUBCASE("on land") {}
    SUBCASE("in deep mode") { isDeep = true; }
    Placing game(isDeep);
    std::mt19937 random(ReadSeed(7));
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const auto point = [&] {
        const int top = any(2) * (game.App.Screen.Height - 120);  // half of the points are on the toolbar
        return Engine::PixelPoint{static_cast<float>(any(game.App.Screen.Width)),
                                  static_cast<float>(top + any(top > 0 ? 120 : game.App.Screen.Height))};
    };
    constexpr Key Keys[] = {Key::Space, Key::Escape, Key::R, Key::M, Key::C, Key::D,         Key::S,
                            Key::W,     Key::F,      Key::E, Key::X, Key::V, Key::MouseRight};
    for (int i = 0; i < 1500; ++i) {
        const int finger = 1 + any(2), what = any(4);
        if (what == 0) game.Hand.Type(Keys[any(static_cast<int>(std::size(Keys)))]);
        if (what == 1) game.Hand.Click(point());
        if (what == 2) game.Hand.Press(point(), finger);
        if (what == 3) game.Hand.Move(point(), finger);
        if (what == 3 && any(3) > 0) game.Hand.Release(point(), finger);
        game.Scene = game.App.FindScene("level");
        if (!game.Scene) game.Scene = &SceneSwitcher::Instance()->LoadLevel();
        REQUIRE((game.Scene->IsPaused() || !MenuListener::Of(*game.Scene).AnyMenuOpen()));
    }
    INFO(game.GetLines());
    CHECK(game.Lines == std::vector<std::string>{});
}

TEST_CASE("The water valve of deep mode works with touch and keys, and its gauge shows the value") {
    Placing game(true);
    const auto says = [&] { return game.Hand.Find("water/tooltipText").Require<Engine::Label>().Text; };
    CHECK(says() == "Drilling with water");
    game.Hand.Click("valve");
    game.Hand.Step();
    CHECK_FALSE(game.TheLevel().DeepModeUsingWater());
    CHECK(says() == "Drilling dry");
    game.Hand.Type(Key::V);
    CHECK(game.TheLevel().DeepModeUsingWater());
}
