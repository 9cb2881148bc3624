#include <algorithm>

#include "client/guys/GuyManager.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/heat/HeatExpansionEffect.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/tutorials/level/LessonPointer.hpp"
#include "engine/render/ScreenArea.hpp"
#include "tests/Test.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// A level in which everything can be upgraded, with enough money for it.
struct Owner : LevelGame {
    explicit Owner(int money = 50000) {
        Scenes.HandOver.LevelGenInput = SomeLand(money);
        Scenes.HandOver.LevelGenInput->GasSupply = 3000;
        Scenes.HandOver.LevelGenInput->BonusOilWell = true;
        LevelConfig& rules = Scenes.HandOver.LevelConfig.emplace(GetUsualRules(false));
        rules.RigDrillPrice = Fix32(300);
        rules.ThermalGasGrowth = Fix32(1);
        rules.HeatGasGrowth = Fix32(1);
        rules.SuperSiloPrice = Fix32(500);
        rules.SiloConversionPrice = Fix32(400);
        rules.RefineryBoostProductionMultiplier = Fix32(2);
        OpenLevel();
    }
    double Money() { return Data().Money.Double(); }
    bool IsOffering() { return UpgradeButtonUI::Of(*Scene).IsShown(); }
    std::string Offer() { return Scene->Find<Engine::Label>("upgrades/buttonText")->Text; }
    // Clicks a small upgrade button, and then buys the upgrade that is offered.
    void Take(const char* id) {
        Hand.Click(id);
        REQUIRE(IsOffering());
        Hand.Click("floating");
        Hand.Step(2);
    }
};

}  // namespace

TEST_CASE("A rig's upgrades are offered one after the other, and each is paid for once") {
    Owner game;
    Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    game.Hand.Step(3);
    game.Hand.Click("upgradeSpeed");
    CHECK(game.Offer().find("¥150") != std::string::npos);
    const double before = game.Money();
    // A second offer replaces the open one, and one click buys only the second.
    game.Take("upgradeDrill");
    CHECK(rig.Elbow().HasDrill);
    CHECK(rig.Elbow().SpeedTier == 0);
    CHECK(game.Money() == before - 300);
    CHECK_FALSE(game.IsOffering());
    CHECK_THROWS(game.Hand.Click("upgradeDrill"));
    game.Take("upgradeSpeed");
    CHECK(rig.Elbow().SpeedTier == 1);
    CHECK_THROWS(game.Hand.Click("upgradeSpeed"));
}

TEST_CASE("Only the price buys: clicks on the subject open its offer, and a double click on a pipe zooms in") {
    Owner game;
    game.TheLevel().BuyRig(Fix32(0));
    Pipe& pipe = *game.TheLevel().BuyPipe(game.Data().Rigs[0].Elbow(), {Fix32(0), Fix32(60)});
    while (!pipe.Done) game.TheLevel().DoTick();
    game.Hand.Wait(1);
    const double before = game.Money();
    const auto findMiddle = [&] { return game.Hand.ToPixels(game.ToWorld({0, 35})); };
    for (const Engine::PixelPoint at : {game.Hand.FindVisibleCentre("upgradeDrill"), findMiddle()}) {
        for (int i = 0; i < 3; ++i) {
            game.Hand.Press(at);
            game.Hand.Release(at);
            CHECK(game.IsOffering());
            game.Hand.Wait(1);
        }
        game.Hand.Type(Engine::Key::Escape);
    }
    CHECK(game.Money() == before);
    const Engine::PixelPoint middle = findMiddle();  // the view has moved since
    for (int i = 0; i < 2; ++i) {
        game.Hand.Press(middle);
        game.Hand.Release(middle);
    }
    CHECK(CameraController::Of(*game.Scene).isZoomedIn);
    CHECK_FALSE(game.IsOffering());
}

TEST_CASE("Without enough money an offer stays but doesn't sell; a click elsewhere closes it") {
    Owner game(400);
    Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    game.Hand.Step(3);
    game.Hand.Click("upgradeDrill");
    CHECK(game.Offer().find("<color=") != std::string::npos);
    game.Hand.Click("floating");
    CHECK(game.IsOffering());
    CHECK_FALSE(rig.Elbow().HasDrill);
    game.Hand.Click(Engine::Vec2{-20, 9});
    game.Hand.Step();
    CHECK_FALSE(game.IsOffering());
}

TEST_CASE("The offer for a pipe stays in the window, and open while a speech is answered") {
    Owner game;
    // There are more pipes above the deeper one's end than below it, where the offer would hide fewer of them.
    for (const auto& [place, depth] : {std::pair(0, 145), std::pair(80, 60), std::pair(-80, 60)}) {
        Rig* rig = game.TheLevel().BuyRig(Fix32(place));
        REQUIRE(rig);
        Pipe* pipe = game.TheLevel().BuyPipe(rig->Elbow(), {Fix32(place / 2), Fix32(depth)});
        REQUIRE(pipe);
        while (!pipe->Done) game.TheLevel().DoTick();
    }
    game.Hand.Wait(2);
    const Engine::Node& offer = UpgradeButtonUI::Of(*game.Scene).floating->GetNode();
    const auto ask = [&](int depth) {
        const Engine::PixelPoint at = game.Hand.ToPixels(game.ToWorld({0, depth}));
        if (at.Y < 5) return false;
        game.Hand.Press(at);
        game.Hand.Release(at);
        return game.IsOffering();
    };
    int offers = 0;
    for (; ask(20 + 10 * offers); ++offers) {
        CHECK(Engine::GetScreenArea(offer).Min.Y >= 0);
        game.Hand.Type(Engine::Key::Escape);
        game.Hand.Wait(1);  // not a double click
    }
    CHECK(offers > 5);

    REQUIRE(ask(20));
    GuyDialog dialog("mayor", {0, 0}, {0, 0});
    dialog.Dialog = "The calendar!";
    dialog.HasOkButton = true;
    GuyManager& guys = GuyManager::Of(*game.Scene);
    guys.QueueGuyDialog(dialog);
    game.Hand.Wait(1);
    REQUIRE(guys.IsPanelOpen());
    game.Hand.Click(guys.guyPanel->OkButton->GetNode().GetPixelPosition());
    game.Hand.Step(2);
    CHECK_FALSE(guys.IsPanelOpen());
    CHECK(game.IsOffering());

    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Wait(1);
    constexpr int Deep = 130;
    REQUIRE(ask(Deep));
    CameraController::Of(*game.Scene).ZoomIn({0, 0});
    game.Hand.Wait(2);
    REQUIRE(game.IsOffering());
    CHECK(game.Hand.ToPixels(game.ToWorld({0, Deep})).Y < 0);  // the pipe has left the window
    CHECK(Engine::GetScreenArea(offer).Min.Y >= 0);
}

TEST_CASE("Silos grow, merge into a super silo, or become a refinery") {
    Owner game;
    Level& level = game.TheLevel();
    Silo& left = *level.BuySilo(Fix32(-50));
    Silo& right = *level.BuySilo(Fix32(50));
    level.UpgradeSilo(right);
    game.Hand.Step(3);
    CHECK_THROWS(game.Hand.Click("merge"));
    game.Take("upgradeSilo");
    game.Take("upgradeSilo");
    CHECK(left.Tier == 2);
    game.Take("merge");
    REQUIRE(game.Data().SuperSilos.Count() == 1);
    CHECK_THROWS(game.Hand.Click("merge"));

    level.BuySilo(Fix32(-200));
    game.Hand.Step(3);
    game.Take("convertSilo");
    CHECK(game.Data().Refineries.Count() == 1);
}

TEST_CASE("An upgrade button's tip names the price, or says that the silo is too full") {
    Owner game;
    game.TheLevel().BuyRig(Fix32(50));
    Silo& silo = *game.TheLevel().BuySilo(Fix32(-50));
    game.Hand.Step(3);
    const auto point = [&](const char* button) {
        game.Hand.Move(game.Hand.FindVisibleCentre(button));
        game.Hand.Wait(1);
        return game.App.GetOverlay().Find<Engine::Label>("buttonTip/name")->Text;
    };
    CHECK(point("upgradeDrill") == "Rock drill: ¥300");
    CHECK(point("upgradeSilo").find("¥") != std::string::npos);
    CHECK(point("convertSilo") == "Make it a refinery: ¥400");
    silo.Supply.Oil = Fix64(game.TheLevel().Config().RefineryOilStorage) + 1;
    CHECK(point("convertSilo") == "Too much oil in it for a refinery");
}

TEST_CASE("A click on a refinery's button switches it, holding boosts it, and it can be repaired there") {
    Owner game;
    game.TheLevel().ConvertSiloToRefinery(*game.TheLevel().BuySilo(Fix32(0)));
    game.Hand.Step(3);
    Refinery& refinery = game.Data().Refineries[0];
    game.Hand.Click("boostButton");
    CHECK(refinery.Enabled);
    game.Hand.Click("boostButton");
    CHECK_FALSE(refinery.Enabled);

    const Engine::PixelPoint button = game.Hand.FindVisibleCentre("boostButton");
    game.Hand.Press(button);
    game.Hand.Wait(0.4f);
    CHECK(refinery.Enabled);
    CHECK_FALSE(refinery.Boosted);
    game.Hand.Wait(0.3f);
    CHECK(refinery.Boosted);
    CHECK(AchievementManager::Instance()->HasAchievement("ach_refinery_boost"));
    game.Hand.Release(button);
    game.Hand.Step();
    CHECK(refinery.Enabled);
    CHECK_FALSE(refinery.Boosted);

    refinery.HasExploded = true;
    refinery.Enabled = false;
    game.Hand.Step();
    const double money = game.Money();
    game.Hand.Click("boostButton");
    game.Hand.Wait(0.7f);
    CHECK_FALSE(refinery.HasExploded);
    CHECK(game.Money() == money - 250);
}

TEST_CASE("A clicked pipe is widened tier by tier, but not while it is being drilled") {
    Owner game;
    Level& level = game.TheLevel();
    Rig& rig = *level.BuyRig(Fix32(0));
    REQUIRE(level.BuyPipe(rig.Elbow(), {0, 80}));
    Pipe& pipe = game.Data().Pipes[0];
    const Engine::Vec2 middle = game.ToWorld({0, 45});
    const auto tap = [&] {
        game.Hand.Click(middle);
        game.Hand.Step(2);
    };
    for (int tier = 0; !PipeIsMaxTier(level.Config(), pipe); ++tier) {
        REQUIRE(pipe.Tier == tier);
        tap();
        REQUIRE(game.IsOffering());
        if (!pipe.Done) game.Hand.Click("floating");
        CHECK_FALSE(pipe.Upgrading);
        while (!pipe.Done) level.DoTick();
        game.Hand.Step(2);
        game.Hand.Click("floating");
        REQUIRE(pipe.Upgrading);
        while (pipe.Upgrading) level.DoTick();
    }
    CHECK(pipe.Tier > 0);
    tap();
    CHECK_FALSE(game.IsOffering());
}

TEST_CASE("The offer of a pipe doesn't cover the well above it") {
    Owner game;
    const Well& well = game.Data().Wells[2];  // the window has room for the offer below this one
    const auto offer = [&] {
        const Engine::Vec2 below = game.ToWorld({well.Position.I, well.Position.J + well.Radius + Fix32(5)});
        UpgradeButtonUI::Of(*game.Scene)
            .Show({.Description = [] { return std::string("Wider"); },
                   .Price = [] { return 10.0; },
                   .BuyCallback = [] { return false; },
                   .IsOffered = [] { return true; },
                   .Owner = &game.Scene->GetRoot(),
                   .TargetPosition = below});
        return game.Scene->Find("upgrades/arrowUp")->IsActive();
    };
    CHECK_FALSE(offer());  // the offer isn't available yet
    game.Data().Ground.UncoverRange(well.Position, well.Radius * Fix32(2), Fix32(100));
    CHECK(offer());
}

TEST_CASE("A rig's offer leaves the joint free that a lesson marks") {
    Owner game;
    const Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    CameraController::Of(*game.Scene).ZoomIn({0, 0});
    game.Hand.Wait(2);
    const Engine::Node& offer = UpgradeButtonUI::Of(*game.Scene).floating->GetNode();
    const auto isCovered = [&] {
        game.Hand.Click("upgradeSpeed");
        const Engine::PixelPoint joint = game.Hand.ToPixels(game.ToWorld(rig.Elbow().Position));
        return Engine::GetScreenArea(offer).Contains({joint.X, joint.Y});
    };
    CHECK(isCovered());
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Wait(1);  // not a double click
    LessonPointer::Of(*game.Scene).Mark(rig.Elbow().Position, 10);
    CHECK_FALSE(isCovered());
}

TEST_CASE("Waves show which gas grows: inside a ring of closed joints, or by heat") {
    Owner game;
    Level& level = game.TheLevel();
    Well* shallowest = nullptr;
    for (Well& one : game.Data().Wells) {
        if (one.Supply.Gas > 0 && (!shallowest || one.Position.J < shallowest->Position.J)) shallowest = &one;
    }
    REQUIRE(shallowest);
    Well& well = *shallowest;
    const Fix64 gasAtFirst = well.Storage.Gas;
    const Fix32 away = well.Radius * Fix32(1.42f) + Fix32(6);  // the distance at which the ring's pipes pass the well
    const auto build = [&](Elbow& from, GamePosition to) -> Elbow& {
        REQUIRE(level.BuyPipe(from, to));
        Pipe& pipe = game.Data().Pipes[game.Data().Pipes.Count() - 1];
        for (int i = 0; i < 5000 && !pipe.Done; ++i) level.DoTick();
        REQUIRE(pipe.Done);
        return pipe.EndElbow();
    };
    const GamePosition at = well.Position;
    Rig* rig = nullptr;
    for (int beside = 0; !rig && beside < 300; beside += 20)
        rig = level.BuyRig(at.I + Fix32(at.I > 0 ? -beside : beside));
    REQUIRE(rig);
    Elbow& top = build(rig->Elbow(), {at.I, at.J - away});
    Elbow& right = build(top, {at.I + away, at.J});
    Elbow& bottom = build(right, {at.I, at.J + away});
    Elbow& left = build(bottom, {at.I - away, at.J});
    build(left, top.Position);
    for (Elbow* elbow : {&top, &right, &bottom, &left}) REQUIRE(level.ToggleElbow(*elbow));
    game.Hand.Step(2);
    CHECK(game.Scene->Find("thermal")->GetAllBelow<Engine::MeshGraphic>().size() == 1);
    for (int i = 0; i < 500 && well.Storage.Gas <= gasAtFirst; ++i) level.DoTick();
    const auto recording = std::make_shared<ReplayData>(*level.Replay);
    REQUIRE(level.ToggleElbow(right));
    game.Hand.Step(2);
    CHECK(game.Scene->Find("thermal")->GetAllBelow<Engine::MeshGraphic>().empty());

    Elbow& inside = build(top, at);
    // Closes the joint's valve. A hot joint with a closed valve starts to heat its well.
    REQUIRE(level.ToggleElbow(inside));
    const auto heats = [&] {
        for (int i = 0; i < 20; ++i) {
            inside.Heat = Fix32::One();
            game.Hand.Step(3);
        }
        return game.Scene->GetRoot().GetAllBelow<HeatExpansionEffect>().size();
    };
    CHECK(heats() == 1);
    REQUIRE(level.ToggleElbow(inside));
    CHECK(heats() == 0);

    // The closed ring of joints must still exist after the player has left and resumed the level.
    game.Scenes.HandOver.ContinueLevel(recording, 0);
    game.OpenLevel();
    CHECK(game.Scene->Find("thermal")->GetAllBelow<Engine::MeshGraphic>().size() == 1);
    const Well& again = *std::ranges::find(game.Data().Wells, at, &Well::Position);
    CHECK(again.Storage.Gas > gasAtFirst);
    CHECK(game.Script().Wells->Of(again).FirstGasStorage == gasAtFirst);
}
