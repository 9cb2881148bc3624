#include "client/hud/GhostPlacement.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "client/level/views/PipeScript.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Input.hpp"
#include "tests/Test.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// A level with a rig in the middle, from which the test drags pipes.
struct Driller : LevelGame {
    explicit Driller(int money = 5000, const char* province = "fertile") {
        Scenes.HandOver.LevelGenInput = SomeLand(money + 300);
        Scenes.HandOver.LevelGenInput->Province = province;
        OpenLevel();
        Foot = &TheLevel().BuyRig(Fix32(0))->Elbow();
        Hand.Step(2);
    }
    Engine::PixelPoint Pixels(GamePosition at) { return Hand.ToPixels(ToWorld(at)); }
    void DragTo(GamePosition at, int touch = Engine::MouseTouch) {
        const Engine::PixelPoint from = Pixels(Foot->Position), to = Pixels(at);
        Hand.Press(from, touch);
        for (int i = 1; i <= 6; ++i) {
            const float part = static_cast<float>(i) / 6;
            Hand.Move({from.X + (to.X - from.X) * part, from.Y + (to.Y - from.Y) * part}, touch);
            Hand.Step();
        }
    }
    PipePlanner& Planner() { return PipePlanner::Of(*Scene); }
    bool Earned(const char* id) { return AchievementManager::Instance()->HasAchievement(id); }

    Elbow* Foot = nullptr;
};

}  // namespace

TEST_CASE("Pipes of any length and angle are built where the pointer is released") {
    for (const int touch : {Engine::MouseTouch, 1}) {
        Driller game;
        int built = 0;
        for (const GamePosition to :
             {GamePosition{-12, 4}, GamePosition{0, 14}, GamePosition{130, 30}, GamePosition{-160, 110}}) {
            CAPTURE(to.I.Float());
            game.DragTo(to, touch);
            game.Hand.Release(game.Pixels(to), touch);
            game.Hand.Step(2);
            REQUIRE(game.Data().Pipes.Count() == ++built);
            const Pipe& pipe = game.Data().Pipes[built - 1];
            CHECK(&pipe.StartElbow() == game.Foot);  // must start at the rig, not at another pipe's nearby joint
            CHECK(pipe.EndElbow().Position.DistanceTo(to) < 2);
            CHECK_FALSE(game.Planner().GetNode().IsActive());
        }
    }
}

TEST_CASE("A dragged pipe explains what is wrong, and isn't built") {
    Driller game(60);
    const auto says = [&](GamePosition to, bool isTooExpensive) {
        game.DragTo({60, 60});
        game.Hand.Move(game.Pixels(to));
        const std::string said = game.Planner().price->Text;
        CHECK(game.Planner().noMoneyBar->GetNode().IsActive() == isTooExpensive);
        game.Hand.Release(game.Pixels(to));
        game.Hand.Step(2);
        CHECK(game.Data().Pipes.Empty());
        return said;
    };
    CHECK(says({60, -30}, false) == "Pipes stay underground");
    CHECK(says({0, 0}, false) == "Too short");
    CHECK(says({0, 130}, true).starts_with("¥1"));
}

TEST_CASE("Prices in the level are dark on snow") {
    for (const auto& [province, isDark] : {std::pair{"snow", true}, std::pair{"fertile", false}}) {
        CAPTURE(province);
        Driller game(5000, province);
        game.DragTo({0, 60});
        CHECK((game.Planner().price->Tint.G < 0.5f) == isDark);
        game.Hand.Release(game.Pixels({0, 60}));
        game.Hand.Type(Engine::Key::R);
        game.Hand.Move(game.Pixels({60, 0}));
        game.Hand.Step(2);
        CHECK((GhostPlacement::Of(*game.Scene).ghostPrice->Tint.G < 0.5f) == isDark);
    }
}

TEST_CASE("A valve that is too expensive refuses with a sound") {
    for (const int money : {5000, 1}) {
        CAPTURE(money);
        Driller game(money);
        Engine::Audio& audio = game.App.Audio;
        const auto countSounds = [&] { return audio.Play(audio.GetSound("level/invalid_placement")); };
        const Engine::VoiceId before = countSounds();
        game.Hand.Press(game.Pixels(game.Foot->Position));
        game.Hand.Wait(0.6f);
        CHECK(countSounds() - before - 1 == (money == 1 ? 1 : 0));
        game.Hand.Wait(1);
        CHECK(game.Foot->Closed == (money > 1));
    }
}

TEST_CASE("A pipe's path turns red where hard rock becomes visible") {
    Driller game;
    RockWell rock({{{-40, 90}, {40, 90}, {0, 130}}}, true);
    game.Data().RockWells.push_back(std::make_shared<RockWell>(rock));
    game.TheLevel().BuyPipe(*game.Foot, {0, 140});
    game.Hand.Step(2);
    const DashedCourse& course = *game.Scene->GetRoot().GetAllBelow<PipeScript>().at(0)->course;
    CHECK_FALSE(course.EndsRed());
    game.Data().Ground.UncoverRange({0, 110}, Fix32(60), Fix32(100));
    game.Hand.Step(2);
    CHECK(course.EndsRed());
}

TEST_CASE("A tap near a joint offers the pipe that leads there") {
    Driller game;
    Pipe& pipe = *game.TheLevel().BuyPipe(*game.Foot, {0, 90});
    while (!pipe.Done) game.TheLevel().DoTick();
    game.Hand.Step(2);
    game.Hand.Click(game.Pixels({0, 90}));
    CHECK_FALSE(UpgradeButtonUI::Of(*game.Scene).IsShown());
    game.Hand.Click(game.Pixels({2, 80}));
    CHECK(UpgradeButtonUI::Of(*game.Scene).IsShown());
}

TEST_CASE("Escape, a pinch and an interrupted touch cancel a planned pipe") {
    Driller game;
    const GamePosition to{20, 60};
    const auto checkNothingBought = [&] {
        game.Hand.Release(game.Pixels(to), 1);
        game.Hand.Step(2);
        CHECK(game.Data().Pipes.Empty());
        CHECK_FALSE(game.Planner().GetNode().IsActive());
    };
    game.DragTo(to, 1);
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step();
    checkNothingBought();

    game.DragTo(to, 1);
    game.Hand.Press(game.Pixels({-80, 60}), 2);
    game.Hand.Move(game.Pixels({-90, 60}), 2);
    game.Hand.Step(2);
    game.Hand.Release(game.Pixels({-90, 60}), 2);
    checkNothingBought();

    game.DragTo(to, 1);
    game.App.Input.Push({.What = Engine::InputEvent::Kind::Cancel, .Touch = 1, .Position = game.Pixels(to)});
    game.Hand.Step(2);
    checkNothingBought();
}

TEST_CASE("The view scrolls when a pipe is dragged to the edge") {
    Driller game;
    CameraController::Of(*game.Scene).ZoomIn({0, -8});
    game.Hand.Wait(1.2f);
    game.DragTo({60, 60});
    const Engine::Vec2 before = game.Planner().end->GetPosition();
    const Engine::PixelPoint edge{955, 200};
    game.Hand.Move(edge);
    game.Hand.Wait(0.5f);
    CHECK(game.Planner().end->GetPosition().X > before.X + 10);
    CHECK(game.Hand.ToPixels(game.Planner().end->GetWorldPosition()).X == doctest::Approx(edge.X).epsilon(0.02));
}

TEST_CASE("Oil prices unlock achievements, but not in replays") {
    struct Case {
        float Price;
        const char *Earned, *NotYet;
    };
    Driller game;
    for (const Case& one : {Case{1.9f, nullptr, "ach_oilprice_200"}, Case{2.1f, "ach_oilprice_200", "ach_oilprice_250"},
                            Case{2.6f, "ach_oilprice_250", "ach_oilprice_350"},
                            Case{3.6f, "ach_oilprice_350", "ach_oil_sold_below_25"}}) {
        CAPTURE(one.Price);
        for (Company& company : game.Data().Companies)
            company.OilPriceIncrement = Fix32(one.Price) - company.BaseOilPrice;
        game.Hand.Step(4);
        if (one.Earned) CHECK(game.Earned(one.Earned));
        CHECK_FALSE(game.Earned(one.NotYet));
    }

    Company& company = game.Data().Companies[0];
    const auto sellAt = [&](float price) {
        company.BaseOilPrice = Fix32(price);
        company.OilPriceIncrement = {};
        company.CompanySoldOil.Raise(game.TheLevel(), {company, Fix32(1)});
        return game.Earned("ach_oil_sold_below_25");
    };
    CHECK_FALSE(sellAt(0.25f));
    game.TheLevel().IsReplay = true;
    CHECK_FALSE(sellAt(0.2f));
    game.TheLevel().IsReplay = false;
    CHECK(sellAt(0.2f));
}

TEST_CASE("An oil well whose gas has tripled since its first heating unlocks an achievement") {
    Driller game;
    Well* well = nullptr;
    for (Well& one : game.Data().Wells) {
        if (one.Supply.Oil > 0) well = &one;
    }
    REQUIRE(well);
    const auto grow = [&](float factor) {
        if (well->Storage.Gas <= 0) well->Storage.Gas = Fix64(10);
        well->Storage.Gas = well->Storage.Gas * Fix64(Fix32(factor));
        well->WellShapeUpdated.Raise(game.TheLevel(), {.Well = *well, .GrowthFactor = Fix64(Fix32(factor))});
        return game.Earned("ach_level_convertandtriple");
    };
    CHECK_FALSE(grow(2));
    CHECK(grow(2));
}

TEST_CASE("The tenth checkpoint in deep mode unlocks an achievement") {
    Driller game;
    game.TheLevel().CheckpointReached.Raise(game.TheLevel(), {9});
    CHECK_FALSE(game.Earned("ach_1000_deep"));
    game.TheLevel().CheckpointReached.Raise(game.TheLevel(), {10});
    CHECK(game.Earned("ach_1000_deep"));
}
