#include <string>
#include <vector>

#include "base/Log.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Renderer.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"

using namespace Engine;

namespace {

struct Stage : Game {
    Stage() : Stage(false) {}
    explicit Stage(bool hasWindow) : Game(hasWindow), Scene(App.OpenEmptyScene("stage")) {
        Arm = &Scene.GetRoot().AddChild("arm");
        for (const char* part : {"hand", "finger", "eye"}) Arm->AddChild(part).SetPosition({3, 0});
        Player = &Arm->Add<ClipPlayer>([](ClipPlayer& player) { player.Clips = "arm"; });
    }
    void Pass(float seconds) {
        for (; seconds > 0.0001f; seconds -= 0.05f) App.Step(0.05f);
    }
    Node& Part(const char* id) { return *Arm->Find(id); }

    Engine::Scene& Scene;
    Node* Arm;
    ClipPlayer* Player;
};

}  // namespace

TEST_CASE("Curves are smooth between their keys and constant outside") {
    const Curve curve = Curve::Through({{0, 0}, {1, 10}, {2, 10}, {4, -10}});
    const float times[][2] = {{-5, 0}, {0, 0}, {1, 10}, {1.5f, 10}, {2, 10}, {4, -10}, {99, -10}};
    for (const auto& [time, value] : times) CHECK(curve.At(time) == doctest::Approx(value));
    for (float time = 0; time < 4; time += 0.01f) {
        CHECK(curve.At(time) <= 10.001f);  // the curve never exceeds the values of its keys
        CHECK(std::abs(curve.At(time + 0.01f) - curve.At(time)) < 0.2f);
    }
    CHECK(Curve::InOut({0, 1}, {1, 0}).At(0.5f) == doctest::Approx(0.5));
    CHECK(Curve::InOut({0, 1}, {1, 0}).At(0.1f) > 0.95f);
    CHECK(Curve().At(3) == 0);
    for (const auto ease : {Ease::InOut, Ease::In, Ease::Out, Ease::Back}) {
        CHECK(ease(-1) == doctest::Approx(0).epsilon(0.001));
        CHECK(ease(2) == doctest::Approx(1));
    }
}

TEST_CASE("A clip moves parts relative to their original position, repeats, and reports its events") {
    Stage stage;
    std::vector<std::string> heard;
    const auto listening = stage.Player->Reached.Subscribe([&](auto&, const auto& name) { heard.push_back(name); });
    stage.Player->Play("wave", 1, 0);
    stage.Pass(1);
    CHECK(stage.Part("hand").GetAngle() == doctest::Approx(90));
    // The finger's animation is half a cycle behind that of the hand.
    CHECK(stage.Part("finger").GetAngle() == doctest::Approx(0).epsilon(0.01));
    CHECK(stage.Part("hand").GetPosition() == Vec2{5, 0});  // 64 pixels in the clip are two units in this scene
    stage.Part("hand").SetPosition({10, 1});                // code can change the part's normal position
    stage.Pass(1.05f);
    CHECK(stage.Part("hand").GetPosition() == Vec2{12, 1});
    CHECK(heard == std::vector<std::string>{"up", "down", "up"});
    stage.Player->Speed = 0;
    const float still = stage.Part("hand").GetAngle();
    stage.Pass(0.5f);
    CHECK(stage.Part("hand").GetAngle() == still);
    stage.Player->Stop("wave");
    stage.Pass(0.3f);
    CHECK(stage.Part("hand").GetAngle() == doctest::Approx(0));
    CHECK(stage.Part("hand").GetPosition().X == doctest::Approx(10));
}

TEST_CASE("A clip ends once, starts the next one, and doesn't change other channels") {
    Stage stage;
    std::vector<std::string> heard;
    const auto ended = stage.Player->Ended.Subscribe([&](auto&, const auto& name) { heard.push_back(name); });
    const auto reached = stage.Player->Reached.Subscribe([&](auto&, const auto& name) { heard.push_back(name); });
    stage.Player->Play("clap", 1, 0);
    stage.Player->Play("blink", 1, 0);
    stage.Pass(0.25f);
    CHECK(stage.Part("hand").GetScale().X == doctest::Approx(2));
    stage.Pass(0.25f);
    CHECK_FALSE(stage.Part("eye").IsActive());
    CHECK(stage.Player->IsPlaying("rest"));
    stage.Pass(1);
    CHECK(stage.Part("eye").IsActive());
    CHECK(stage.Part("hand").GetScale().X == doctest::Approx(1));
    CHECK(heard == std::vector<std::string>{"clapped", "clap", "blink"});
}

TEST_CASE("Invalid clips are logged once and change nothing") {
    int lines = 0;
    Base::ConfigureLogging([&](auto, auto) { ++lines; }, Base::LogLevel::Error);
    Stage stage;
    stage.Player->Clips = "faulty";
    stage.Player->Play("bad");
    CHECK(lines == 2);  // one message for the error in the clip, one for the missing clip
    stage.Pass(0.2f);
    Base::ConfigureLogging({}, Base::LogLevel::Warn);
}

TEST_CASE("Particles appear, move and disappear") {
    Stage stage;
    Node& node = stage.Scene.GetRoot().AddChild();
    node.SetPosition({100, 0});
    Particles& drops = node.Add<Particles>([](Particles& made) { made.Recipe = "drops"; });
    CHECK(drops.Count() == 5);
    stage.Pass(0.5f);
    CHECK(drops.Count() == 15);
    stage.Pass(2);
    CHECK(drops.Count() == doctest::Approx(20).epsilon(0.1));  // each drop lives for a second
    drops.RateFactor = 2;
    stage.Pass(1.5f);
    CHECK(drops.Count() == doctest::Approx(40).epsilon(0.1));
    drops.Stop();
    stage.Pass(0.5f);
    CHECK(drops.Count() > 0);
    stage.Pass(0.6f);
    CHECK(drops.Count() == 0);
    drops.Emit(3);
    drops.Emit({.Position = {0, 1}, .Velocity = Vec2{}, .Life = 10.f});
    stage.Pass(1.1f);
    CHECK(drops.Count() == 1);
    drops.Emit(100000);
    CHECK(drops.Count() == 200);
}

TEST_CASE("Particles stay in the world when their node moves") {
    Stage stage(true);
    stage.Scene.GetRoot().AddChild().Add<Camera>([](Camera& camera) { camera.HalfHeight = 5; });
    Node& node = stage.Scene.GetRoot().AddChild();
    Particles& drops = node.Add<Particles>([](Particles& made) {
        made.Recipe = "drops";
        made.Plays = false;
    });
    drops.Emit(
        {.Position = {-4, 0}, .Velocity = Vec2{}, .Size = 2.f, .Angle = 0.f, .Life = 100.f, .Tint = Colors::White});
    node.SetPosition({3, 2});
    node.SetAngle(90);
    stage.App.Step(0.001f);
    const Picture picture = stage.App.Renderer.Capture();
    const auto lit = [&](Vec2 world) {
        const PixelPoint at = stage.Scene.GetMainCamera()->ToPixels(world);
        return picture.At(static_cast<int>(at.X), picture.Height - static_cast<int>(at.Y))[0] > 200;
    };
    CHECK(lit({-4, 0}));
    CHECK_FALSE(lit({3, -2}));
}
