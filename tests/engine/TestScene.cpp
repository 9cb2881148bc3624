#include <stdexcept>

#include "base/Log.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Template.hpp"
#include "engine/text/Label.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"

using namespace Engine;

namespace {

std::string calls;

class Diary : public Component {
public:
    std::string Name = "a";
    void Created() override { calls += Name + "C "; }
    void Enabled() override { calls += Name + "E "; }
    void Start() override { calls += Name + "S "; }
    void FixedStep() override { calls += Name + "f "; }
    void Update() override { calls += Name + "u "; }
    void LateUpdate() override { calls += Name + "l "; }
    void Disabled() override { calls += Name + "D "; }
    void Destroyed() override { calls += Name + "X "; }
};

class Thrower : public Component {
public:
    void Update() override { throw std::runtime_error("broken"); }
};

class Opener : public Component {
public:
    void Start() override { StartRoutine(Open()); }

private:
    Routine Open() {
        co_await NextFrame{};
        GetApp().OpenEmptyScene("opened").GetRoot().Add<Diary>();
    }
};

std::string Taken() { return std::exchange(calls, {}); }

}  // namespace

TEST_CASE("a component's life: order of calls, hiding and destruction") {
    Taken();
    Game game;
    Scene& scene = game.App.OpenEmptyScene("life");
    scene.Clock.FixedStep = 1 / 60.f;
    Node& node = scene.GetRoot().AddChild("node");
    node.SetActive(false);
    Handle<Diary> a = node.Add<Diary>();
    node.Add<Diary>([](Diary& second) { second.Name = "b"; });
    game.Hand.Step();
    CHECK(Taken().empty());
    node.SetActive(true);
    CHECK(Taken() == "aC bC aE bE ");
    game.Hand.Step();
    CHECK(Taken() == "aS bS af bf au bu al bl ");
    node.SetActive(false);
    node.SetActive(true);
    CHECK(Taken() == "aD bD aE bE ");
    node.Destroy();
    CHECK(Taken() == "aD bD ");
    CHECK(scene.Find("node") == nullptr);
    CHECK(a->Name == "a");  // a destroyed component exists until the end of the frame
    game.Hand.Step();
    CHECK(Taken() == "aX bX ");
    CHECK_FALSE(a);
    CHECK_THROWS(a->Update());
}

TEST_CASE("a scene that opens during a frame is only drawn when complete") {
    Taken();
    Game game;
    game.App.OpenEmptyScene("menu").GetRoot().Add<Opener>();
    game.Hand.Step(2);
    CHECK(Taken() == "aC aE aS au al ");
    game.Hand.Step();
    CHECK(Taken() == "au al ");
}

TEST_CASE("an exception in one component doesn't stop the others") {
    Game game;
    int lines = 0;
    Base::ConfigureLogging([&](auto, auto) { ++lines; }, Base::LogLevel::Error);
    Node& root = game.App.OpenEmptyScene("faults").GetRoot();
    root.Add<Thrower>();
    root.Add<Diary>();
    game.Hand.Step();
    Base::ConfigureLogging({}, Base::LogLevel::Warn);
    CHECK(Taken().find("au") != std::string::npos);
    CHECK(lines == 1);
}

TEST_CASE("fixed steps use scaled time, and a long frame counts as a tenth of a second") {
    struct Case {
        float Scale, Step, Frame;
        int Expected;
    };
    for (const Case& one : {Case{1, 0.1f, 0.35f, 1}, Case{3, 0.05f, 0.1f, 6}, Case{0, 0.1f, 0.1f, 0}}) {
        Game game;
        Scene& scene = game.App.OpenEmptyScene("time");
        scene.GetRoot().Add<Diary>();
        scene.Clock.Scale = one.Scale;
        scene.Clock.FixedStep = one.Step;
        game.App.Step(one.Frame);
        const std::string written = Taken();
        int steps = 0;
        for (size_t at = written.find('f'); at != std::string::npos; at = written.find('f', at + 1)) ++steps;
        CHECK(steps == one.Expected);
    }
}

TEST_CASE("positions: anchors, pivots, rotated parents, and the world under a widget") {
    Game game;
    Scene& scene = game.App.OpenScene("shop");
    Node& arm = scene.GetRoot().AddChild();
    arm.SetPosition({10, 0});
    arm.SetAngle(90);
    arm.SetScale(2);
    Node& hook = arm.AddChild();
    hook.SetPosition({1, 0});
    CHECK(Distance(hook.GetWorldPosition(), {10, 2}) < 1e-5f);
    hook.SetWorldPosition({0, 0});
    CHECK(Distance(hook.GetPosition(), {0, 5}) < 1e-5f);
    hook.SetParent(scene.GetRoot(), true);
    CHECK(hook.GetWorldPosition().Length() < 1e-5f);
    CHECK_THROWS(arm.SetParent(arm.AddChild()));

    // The window has 960 x 540 pixels, which show 1920 x 1080 units of a canvas, or ten units of the world from top to
    // bottom.
    Node& widget = scene.Find("hud")->AddChild();
    widget.SetAnchors({0, 0}, {1, 0.5f});
    widget.SetSize({-20, 0});
    CHECK(widget.GetRect().Size() == Vec2{1900, 540});
    CHECK(widget.GetPixelPosition() == PixelPoint{480, 135});
    CHECK(Distance(widget.GetWorldPosition(), {0, -2.5f}) < 1e-4f);
    widget.SetWorldPosition({0, 2.5f});
    CHECK(widget.GetPixelPosition() == PixelPoint{480, 405});
}

TEST_CASE("an invalid layout reports the problem and its place, and the rest works") {
    Game game;
    Scene& scene = game.App.OpenEmptyScene("faulty");
    Node& node = scene.GetRoot().AddChild();
    LayoutProblems problems("");
    BuildTemplate(node, "faulty", problems);
    const std::vector<std::string> expected{
        "faulty: \"title\": field \"FontSize\" wants a number",
        "faulty: \"title\": no field is named \"colour\"",
        "faulty: \"title\": field \"Align\" wants one of \"left\", \"centre\", \"right\"",
        "faulty: \"\": there is no component type \"Lable\"",
        "faulty: \"title\": the id is used twice",
    };
    for (const auto& line : expected)
        CHECK(std::find(problems.List.begin(), problems.List.end(), line) != problems.List.end());
    CHECK(problems.List.size() == expected.size());
    CHECK(node.Find<Label>("title")->Text == "Hello");
    CHECK_THROWS(node.AddTemplate("nothing/here"));
    CHECK_THROWS(node.AddTemplate("../data/layouts/shop"));
    CHECK(node.ChildCount() == 3);
}

TEST_CASE("opening and closing scenes a hundred times doesn't leak memory") {
    Taken();
    Game game(true);
    for (int i = 0; i < 100; ++i) {
        Scene& scene = game.App.OpenScene("shop", i % 3 != 0);  // every third scene is never activated
        Handle<Node> node = scene.GetRoot().AddChild();
        node->Add<Diary>();
        game.Hand.Step(i % 3);
        scene.Close();
        game.Hand.Step();
        CHECK_FALSE(node);
    }
    CHECK(game.App.GetScenes().size() == 1);
    const std::string written = Taken();
    CHECK(std::count(written.begin(), written.end(), 'C') == std::count(written.begin(), written.end(), 'X'));
}
