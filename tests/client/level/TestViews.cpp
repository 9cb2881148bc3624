#include "client/app/TimeManager.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/CameraCrop.hpp"
#include "client/level/views/WagonScript.hpp"
#include "engine/motion/Particles.hpp"
#include "tests/Test.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Seen : LevelGame {
    explicit Seen(bool isDeep = false) {
        if (isDeep) {
            Scenes.HandOver.DeepModeLevelGenInput = DeepModeLevelGenInput{.Seed = 7, .Province = "deepmode"};
        } else {
            Scenes.HandOver.LevelGenInput = SomeLand();
            Scenes.HandOver.LevelGenInput->Province = "plains";
        }
        OpenLevel();
    }
    CameraController& TheCamera() { return CameraController::Of(*Scene); }
    float GetHeight() { return TheCamera().GetNode().GetPosition().Y; }
};

}  // namespace

TEST_CASE("The wheel scrolls the shaft immediately, and zooming out returns to the previous position") {
    Seen game(true);
    const Engine::PixelPoint middle = game.Hand.ToPixels({0, -5});
    CHECK(game.GetHeight() == doctest::Approx(0));
    game.Hand.Turn(middle, -2);
    game.Hand.Step(2);
    const float looked = game.GetHeight();
    CHECK(looked < -2);
    game.TheCamera().ZoomIn({10, -10});
    game.Hand.Wait(1.2f);
    game.TheCamera().ZoomOut();
    game.Hand.Wait(1.2f);
    CHECK(game.GetHeight() == doctest::Approx(looked));

    game.Hand.Turn(middle, 90);  // scrolls up, but the view must stop at the surface
    game.Hand.Step(2);
    game.TheCamera().ZoomIn({10, -10});
    game.Hand.Wait(1.2f);
    game.TheCamera().ZoomOut();
    game.Hand.Wait(1.2f);
    CHECK(game.GetHeight() == doctest::Approx(0));
}

TEST_CASE("A joint shows at most the metres that count for the goal") {
    Seen game(true);
    Elbow& joint = game.Data().Elbows[0];
    for (const auto& [depth, metres] : {std::pair{599.6, "-59 m"}, {600.0, "-60 m"}}) {
        joint.Position.J = Fix32(depth);
        game.Hand.Step(2);
        CHECK(game.Scene->Find("depth")->GetAllBelow<Engine::Label>().front()->Text == metres);
    }
}

TEST_CASE("A deep replay follows the drill until the viewer scrolls") {
    Seen game(true);
    game.TheLevel().IsReplay = true;
    game.Data().DepthReached = Fix32(120);
    game.Hand.Wait(4);
    CHECK(game.GetHeight() == doctest::Approx(game.ToWorld({0, 120}).Y).epsilon(0.05));
    game.Hand.Turn(game.Hand.ToPixels({0, game.GetHeight()}), 2);
    game.Hand.Step(2);
    const float looked = game.GetHeight();
    game.Data().DepthReached = Fix32(130);
    game.Hand.Wait(2);
    CHECK(game.GetHeight() == doctest::Approx(looked));
}

TEST_CASE("Smoke stops while the game is paused") {
    Seen game;
    auto& smoke =
        game.Scene->GetRoot().AddChild().Add<Engine::Particles>([](Engine::Particles& made) { made.Recipe = "smoke"; });
    game.Hand.Wait(1);
    const size_t count = smoke.Count();
    CHECK(count > 3);
    const TimeManager::Pause pause = TimeManager::Of(*game.Scene).Hold();
    game.Hand.Wait(5);
    CHECK(smoke.Count() == count);
}

TEST_CASE("A speech during a look underground is shown in an inset, and its text stays on the screen") {
    Seen game;
    GuyDialog dialog("mayor", {0, 0}, {0, 0});
    dialog.Dialog = "Gold!";
    dialog.HasOkButton = true;
    GuyManager::Of(*game.Scene).QueueGuyDialog(std::move(dialog));
    game.Hand.Wait(0.5f);
    const Engine::Node& glass = *game.Scene->Find("speech/scopedView");
    CHECK_FALSE(glass.IsActive());
    game.TheLevel().CheatShowGround();
    game.Hand.Wait(0.5f);
    game.TheCamera().ZoomIn({0, -50});
    game.Hand.Wait(1.5f);
    CHECK(glass.IsActive());
    game.Hand.Click("guyPanel/okButton");
    game.Hand.Wait(1);
    CHECK_FALSE(glass.IsActive());
}

TEST_CASE("A cropped camera keeps its aspect ratio in any window") {
    Seen game;
    game.App.Screen.Width = 2000;
    game.App.Screen.Height = 1000;
    Engine::Node& node = game.Scene->GetRoot().AddChild();
    node.Add<Engine::Camera>().SetEnabled(false);
    auto& crop = node.Add<CameraCrop>();
    const auto view = [&](Engine::Vec2 aspect) {
        crop.targetAspect = aspect;
        crop.UpdateCrop();
        return node.Require<Engine::Camera>().Viewport;
    };
    CHECK(view({1, 1}) == Engine::Rect{{0.25f, 0}, {0.75f, 1}});
    CHECK(view({4, 1}) == Engine::Rect{{0, 0.25f}, {1, 0.75f}});
    CHECK(view({2, 1}) == Engine::Rect{{0, 0}, {1, 1}});
}

TEST_CASE("A wagon's load is visible in its tank") {
    Seen game;
    Wagon& wagon = *game.TheLevel().BuyWagon(Fix32(0));
    game.Hand.Step(2);
    auto& view = *game.Scene->GetRoot().GetAllBelow<WagonScript>().front();
    const Engine::Node& load = *view.figure->GetPart("contents");
    CHECK_FALSE(load.IsActive());
    wagon.Supply.Oil = Fix64(50);
    game.Hand.Step();
    CHECK(load.IsActive());
    const float half = load.GetScale().Y;
    wagon.Supply.Oil = Fix64(100);
    game.Hand.Step();
    CHECK(load.GetScale().Y > half);
}
