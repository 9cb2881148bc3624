#include <chrono>
#include <functional>
#include <utility>

#include "client/app/TimeManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LeaseDates.hpp"
#include "client/level/pipes/PipePlan.hpp"
#include "client/level/views/PipeScript.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/LevelHash.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "tests/Test.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// A level that the test plays with simulated mouse clicks.
struct Played : LevelGame {
    Played() {
        Scenes.HandOver.LevelGenInput = SomeLand();
        Scenes.HandOver.LevelGenInput->BonusOilWell = true;
        OpenLevel();
    }
    // Returns the oil well nearest to the surface.
    const Well& ShallowOil() {
        const Well* best = nullptr;
        for (const Well& well : Data().Wells) {
            if (well.Supply.Oil > 0 && (!best || well.Position.J < best->Position.J)) best = &well;
        }
        return *best;
    }
};

}  // namespace

TEST_CASE("A player buys a rig, drags a pipe and finds oil") {
    Played game;
    const Well& oil = game.ShallowOil();
    const double money = game.Data().Money.Double();
    game.Hand.Click("buyRig");
    game.Hand.Click(Engine::Vec2{game.ToWorld(oil.Position).X, 1});
    REQUIRE(game.Data().Rigs.Count() == 1);
    CHECK(game.Data().Money.Double() == doctest::Approx(money - 300));

    const GamePosition foot = game.Data().Rigs[0].Elbow().Position;
    game.Hand.Drag(game.ToWorld(foot), game.ToWorld(oil.Position));
    REQUIRE(game.Data().Pipes.Count() == 1);
    for (int i = 0; i < 60 * 40 && game.Data().Rigs[0].Supply.Oil <= 0; ++i) game.Hand.Step();
    CHECK(game.Data().Rigs[0].Supply.Oil > 0);
}

TEST_CASE("Escape cancels a placement, and a click on the sky doesn't buy anything") {
    Played game;
    game.Hand.Click("buyRig");
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Click(Engine::Vec2{0, 1});
    CHECK(game.Data().Rigs.Empty());
    game.Hand.Click("buyRig");
    game.Hand.Click(Engine::Vec2{0, 14});
    CHECK(game.Data().Rigs.Empty());
}

TEST_CASE("A planned pipe shows why it can't be built") {
    Played game;
    Level& level = game.TheLevel();
    Rig& rig = *level.BuyRig(Fix32(0));
    Rig& other = *level.BuyRig(Fix32(100));
    const auto refusal = [&](GamePosition to) {
        const char* key = PipePlan::Make(level, rig.Elbow(), to).Refusal;
        return std::string(key ? key : "");
    };
    CHECK(refusal({0, 60}) == "");
    CHECK(refusal({0, 1}) == "pipe_disallowed_tooshort");
    CHECK(refusal({50, -20}) == "pipe_disallowed_aboveground");
    CHECK(refusal({500, 60}) == "pipe_disallowed_out_of_bounds");
    CHECK(refusal(other.Elbow().Position) == "pipe_disallowed_surface");
    level.BuyPipe(rig.Elbow(), {0, 60});
    CHECK(refusal({0, 60}) == "pipe_disallowed_connected");
}

TEST_CASE("The camera stays within the land at any zoom") {
    Played game;
    CameraController& camera = CameraController::Of(*game.Scene);
    const Engine::Rect rest = camera.GetCamera().GetView();
    CHECK(rest.Width() >= 119.9f);
    CHECK(rest.Min.Y == doctest::Approx(camera.groundHeight));
    camera.ZoomIn({-1000, -1000});
    game.Hand.Wait(1.2f);
    const Engine::Rect near = camera.GetCamera().GetView();
    CHECK(near.Width() == doctest::Approx(rest.Width() * camera.zoomedInSizeFactor));
    CHECK(near.Min.X == doctest::Approx(rest.Min.X).epsilon(0.01));
    CHECK(near.Min.Y == doctest::Approx(camera.groundHeight).epsilon(0.01));

    const Engine::PixelPoint left{300, 270}, middle{480, 270}, right{660, 270};
    for (const float height : {100.f, 440.f}) {  // tries to drag the view beyond the edge of the land
        game.Hand.Drag(left, Engine::PixelPoint{800, height});
        const Engine::Rect dragged = camera.GetCamera().GetView();
        CHECK(dragged.Min.X >= rest.Min.X - 0.1f);
        CHECK(dragged.Min.Y >= rest.Min.Y - 0.1f);
    }
    const auto pinch = [&](Engine::PixelPoint from, Engine::PixelPoint to) {
        game.Hand.Press(left, 1);
        game.Hand.Press(from, 2);
        game.Hand.Move(to, 2);
        game.Hand.Release(left, 1);
        game.Hand.Release(to, 2);
        return camera.GetCamera().GetView().Width() / rest.Width();
    };
    for (int i = 0; i < 4; ++i) CHECK(pinch(middle, right) >= camera.maxPinchZoomFactor - 0.001f);
    CHECK(camera.zoomFactor() == doctest::Approx(camera.maxPinchZoomFactor));
    for (int i = 0; i < 4; ++i) CHECK(pinch(right, middle) <= 1.001f);
    CHECK(camera.zoomFactor() == doctest::Approx(1));
}

TEST_CASE("Double taps zoom; two quick swipes or distant taps don't") {
    Played game;
    CameraController& camera = CameraController::Of(*game.Scene);
    const Engine::PixelPoint ground{480, 150}, aside{700, 150};
    game.Hand.Drag(ground, aside, 4);
    game.Hand.Drag(ground, aside, 4);
    CHECK_FALSE(camera.isZoomedIn);
    game.Hand.Wait(1);
    game.Hand.Click(ground);
    game.Hand.Click(aside);
    CHECK_FALSE(camera.isZoomedIn);
    game.Hand.Wait(1);
    for (const bool isIn : {true, false}) {
        game.Hand.Click(ground);
        game.Hand.Click(ground);
        CHECK(camera.isZoomedIn == isIn);
        game.Hand.Wait(1.5f);
    }
}

TEST_CASE("Two fingers that stop a moving camera can move it again") {
    Played game;
    CameraController& camera = CameraController::Of(*game.Scene);
    camera.ZoomIn({0, -20});
    game.Hand.Wait(1.2f);
    camera.ZoomOut();
    game.Hand.Wait(0.5f);
    game.Hand.Press({300, 150}, 1);
    game.Hand.Press({600, 150}, 2);
    game.Hand.Step(2);
    game.Hand.Release({300, 150}, 1);
    game.Hand.Release({600, 150}, 2);
    game.Hand.Wait(1);
    REQUIRE(camera.zoomFactor() < 0.95f);
    const float before = camera.GetNode().GetPosition().X;
    game.Hand.Drag(Engine::PixelPoint{600, 150}, {400, 150});
    CHECK(camera.GetNode().GetPosition().X > before + 1);
}

TEST_CASE("On any screen the complete land can be viewed at any zoom") {
    for (const auto& [width, height] : {std::pair{960, 540}, {1920, 540}, {540, 960}, {720, 540}}) {
        CAPTURE(width);
        Played game;
        game.App.Screen.Width = width;
        game.App.Screen.Height = height;
        game.App.Screen.SafeArea = {{0, 0}, {static_cast<float>(width), static_cast<float>(height)}};
        game.Hand.Step(2);
        CameraController& camera = CameraController::Of(*game.Scene);
        const float edge = camera.worldRightEdge();
        CHECK(camera.GetCamera().GetView().Max.X >= edge - 0.1f);
        for (const float side : {-1.f, 1.f}) {
            camera.ZoomIn({side * 1000, -20});
            game.Hand.Wait(1.2f);
            const Engine::Rect view = camera.GetCamera().GetView();
            CHECK((side < 0 ? -view.Min.X : view.Max.X) == doctest::Approx(edge).epsilon(0.01));
        }
        // Changing the window's size mustn't move the view beyond the edge of the land.
        game.App.Screen.Width = 1920;
        game.App.Screen.Height = 540;
        game.App.Screen.SafeArea = {{0, 0}, {1920, 540}};
        game.Hand.Step(2);
        CHECK(camera.GetCamera().GetView().Max.X <= edge + 0.1f);
    }
}

TEST_CASE("The view follows the ground that opens, and pipes reach down to its lower edge") {
    Played game;
    Level& level = game.TheLevel();
    const Engine::Rect view = CameraController::Of(*game.Scene).GetCamera().GetView();
    float lowest = view.Min.Y;
    Rig& rig = *level.BuyRig(Fix32(0));
    for (const int depth : {160, 220, 295}) {
        CAPTURE(depth);
        const std::string day = FormatOpeningDay(level, Fix32(depth));
        const auto refusal = [&] { return PipePlan::Make(level, rig.Elbow(), {Fix32(0), Fix32(depth)}).Refusal; };
        const auto today = [&] {
            const Date date = level.CurrentDate();
            return Localization::GetString("date_" + std::to_string(date.Month) + "_short",
                                           {"daynumber", std::to_string(date.Day)});
        };
        while (today() != day) {
            REQUIRE(level.CurrentDate().Month < 8);
            if (level.Data().CurrentGroundHeight < depth)
                CHECK(refusal() == std::string("pipe_disallowed_out_of_bounds"));
            level.DoTick();
        }
        level.DoTick();
        CHECK(refusal() == nullptr);
        game.Hand.Step(3);
        const Engine::Rect now = CameraController::Of(*game.Scene).GetCamera().GetView();
        CHECK(now.Min.Y == doctest::Approx(game.ToWorld({Fix32(0), level.Data().CurrentGroundHeight}).Y).epsilon(0.01));
        CHECK(now.Min.Y < std::exchange(lowest, now.Min.Y));
        CHECK(now.Height() == doctest::Approx(view.Height()));
    }
}

TEST_CASE("An interrupted level continues as it was") {
    Played game;
    Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    game.TheLevel().BuyPipe(rig.Elbow(), {10, 70});
    game.TheLevel().BuyWagon(Fix32(40));
    game.Hand.Wait(4);
    const TimeManager::Pause pause = TimeManager::Of(*game.Scene).Hold();
    game.TheLevel().BuyWagon(Fix32(60));  // bought after the last tick, but must be saved as well
    const uint64_t left = HashLevel(game.Data());
    game.Scene->Close();
    game.Hand.Step(2);

    REQUIRE(SceneSwitcher::Instance()->ContinueSingleGame());
    game.Hand.Step(5);
    game.Scene = game.App.FindScene("level");
    CHECK(HashLevel(game.Data()) == left);
    CHECK_FALSE(game.TheLevel().IsReplay);
    CHECK(game.Scene->GetRoot().GetAllBelow<PipeScript>().size() == 1);
    game.Hand.Wait(1);
    CHECK(game.Data().CurrentTick > 0);
}

TEST_CASE("A crash loses no action of the player, and less than ten seconds of waiting") {
    Played game;
    const auto onDisk = [] {
        const auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::SingleGame);
        return save ? *save->LevelProgressData : LevelProgressData{};
    };
    const auto purchase = [&](auto buy) {
        buy();
        game.Hand.Step();
        const LevelProgressData save = onDisk();
        CHECK(save.Commands.size() == game.TheLevel().Replay->Commands.size());
        CHECK(save.LastTick + 1 >= game.Data().CurrentTick);
    };
    purchase([&] { game.TheLevel().BuyRig(Fix32(0)); });
    {
        const TimeManager::Pause pause = TimeManager::Of(*game.Scene).Hold();
        purchase([&] { game.TheLevel().BuyWagon(Fix32(60)); });
    }
    for (int second = 0; second < 30; ++second) {
        const int before = game.Data().CurrentTick;
        game.Hand.Wait(10);
        CHECK(onDisk().LastTick > before);
    }
}

namespace {
// Plays until the given tick and builds as much as a busy player would.
void PlayUntil(Level& level, int tick) {
    PlayStyle style = *FindPlayStyle("prospector");
    style.LeavesEarly = false;
    ScriptedPlayer player(level, style);
    while (level.Data().CurrentTick < tick) {
        player.Play();
        level.DoTick();
    }
}

double Milliseconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}
}  // namespace

// Skipped by default. Run this test with --no-skip on a single core.
TEST_CASE("A frame of a busy level takes at most 2 ms" * doctest::skip()) {
    Played game;
    PlayUntil(game.TheLevel(), 5000);
    game.Hand.Wait(5);
    game.Hand.Hold(Engine::Key::X, true);  // holding X fast-forwards
    constexpr int Frames = 600;
    const double spent = Milliseconds([&] { game.Hand.Step(Frames); }) / Frames;
    MESSAGE("milliseconds a frame: ", spent);
    CHECK(spent < 2);
}

TEST_CASE("A complete year is resumed within 0.1 seconds" * doctest::skip()) {
    Played game;
    PlayUntil(game.TheLevel(), 6500);
    game.Scene->Close();
    game.Hand.Step(2);
    const double spent = Milliseconds([&] {
        REQUIRE(SceneSwitcher::Instance()->ContinueSingleGame());
        game.Hand.Step(5);
    });
    game.Scene = game.App.FindScene("level");
    CHECK(game.Data().CurrentTick >= 6500);
    MESSAGE("milliseconds: ", spent);
    CHECK(spent < 100);
}

TEST_CASE("A level opens within 2 seconds" * doctest::skip()) {
    const double spent = Milliseconds([] {
        ClientGame game("english", true);
        SceneSwitcher::Instance()->LoadLevel();
        game.Hand.Step(2);
    });
    MESSAGE("milliseconds: ", spent);
    CHECK(spent < 2000);
}

TEST_CASE("A loan is taken out in one step, while the level is paused") {
    Played game;
    const double money = game.Data().Money.Double();
    game.Hand.Click("money");
    game.Hand.Step(2);
    const int tick = game.Data().CurrentTick;
    game.Hand.Click("buttonIncreaseLoan");
    game.Hand.Click("buttonIncreaseLoan");
    CHECK(game.Data().Debt == 0);
    game.Hand.Click("buttonLoanMoney");
    CHECK(game.Data().CurrentTick <= tick + 1);
    CHECK(game.Data().Debt.Double() == 500);
    CHECK(game.Data().Money.Double() == doctest::Approx(money + 500));
    CHECK_FALSE(game.Scene->IsPaused());
}
