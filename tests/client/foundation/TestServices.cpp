#include <algorithm>

#include "client/foundation/content/ConfigOverrides.hpp"
#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/foundation/pools/PoolManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/running/AudioSettings.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/widgets/InputOccluder.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Input.hpp"
#include "engine/net/Http.hpp"
#include "engine/render/Camera.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Slider.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;
using Engine::Key;

TEST_CASE("keys and touches trigger actions") {
    ClientGame game;
    InputManager& input = *InputManager::Instance();
    std::vector<int> taps;
    const auto listening = input.OnTapRelease.Subscribe([&](InputManager&, const Engine::Touch& touch) {
        CHECK(touch.Phase == Engine::TouchPhase::Ended);
        taps.push_back(touch.TapCount);
    });
    game.Hand.Hold(Key::Space, true);
    CHECK(input.TogglePause.WasPressed);
    CHECK(input.Cancel.IsPressed);
    CHECK_FALSE(input.BuyRig.IsPressed);
    game.Hand.Hold(Key::Space, false);
    CHECK(input.Cancel.WasReleased);

    game.Hand.Press({100, 100});
    CHECK(input.Confirm.IsPressed);
    game.Hand.Release({100, 100});
    CHECK(input.Confirm.WasReleased);
    game.Hand.Click(Engine::PixelPoint{100, 100});  // follows soon enough to count as a double click
    game.Hand.Wait(0.5f);
    game.Hand.Click(Engine::PixelPoint{100, 100});
    CHECK(taps == std::vector{1, 2, 1});
    // Double clicks must be recognised at any frame rate.
    game.Hand.Wait(0.5f);
    using Event = Engine::InputEvent;
    for (const double time : {7.0, 7.2}) {
        game.App.Input.Push({.What = Event::Kind::Press, .Position = {100, 100}, .Time = time});
        game.App.Input.Push({.What = Event::Kind::Release, .Position = {100, 100}});
    }
    for (int i = 0; i < 5; ++i) game.App.Step(0.2f);
    CHECK(taps == std::vector{1, 2, 1, 1, 2});
    CHECK(input.Cancel.GetBindings() == std::vector{Key::Escape, Key::Space, Key::MouseRight});
}

TEST_CASE("a tutorial leaves one square clickable") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("level");
    auto& camera = scene.GetRoot().AddChild("camera").Add<Engine::Camera>();
    GushmereHelper::Of(scene).Config = {32, 1920, 400};
    Engine::Node& canvas = scene.GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    Engine::Node& button = canvas.AddChild("button");
    button.SetSize({100, 100});
    int clicks = 0;
    const auto listening = button.Add<Engine::Button>().Clicked.Subscribe([&](auto&, const auto&) { ++clicks; });
    Engine::Node& cover = canvas.AddChild("cover");
    cover.SetAnchors({0, 0}, {1, 1});
    auto& occluder = cover.Add<InputOccluder>();

    const auto click = [&] {
        game.Hand.Step();
        const int before = clicks;
        game.Hand.Click(Engine::PixelPoint{480, 270});  // the centre of the window
        return clicks > before;
    };
    CHECK(click());
    occluder.OccludeAll();
    CHECK(click());  // the click still counts: the player can't have seen the change yet
    game.Hand.Wait(1);
    CHECK_FALSE(click());
    occluder.HUDOccludeAllBut(cover.GetRect().Size() / 2, 40);
    CHECK(click());
    occluder.HUDOccludeAllBut({100, 100}, 40);
    CHECK_FALSE(click());
    occluder.LevelOccludeAllBut({0, 0}, 20);
    CHECK(click());
    camera.GetNode().SetPosition({10, 0});  // the clickable area follows the level, away from the pointer
    CHECK_FALSE(click());
    occluder.StopOccluding();
    CHECK(click());
}

TEST_CASE("pools reuse returned objects") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("level");
    PoolManager& pool = PoolManager::Of(scene);
    pool.WarmPool("widgets/spinner", 3);
    CHECK_THROWS_WITH(pool.WarmPool("widgets/spinner", 1), "Pool for prefab widgets/spinner has already been created");
    Engine::Node& made = pool.GetNode();
    REQUIRE(made.ChildCount() == 3);
    CHECK_FALSE(made.GetChild(0).IsActive());

    Engine::Node* order[] = {&made.GetChild(1), &made.GetChild(2), &made.GetChild(0)};
    for (Engine::Node* expected : order) CHECK(&pool.SpawnObject("widgets/spinner", {3, 4}) == expected);
    CHECK(order[0]->GetWorldPosition() == Engine::Vec2{3, 4});
    CHECK(order[0]->IsActive());
    Engine::Node& fourth = pool.SpawnObject("widgets/spinner");
    CHECK(made.ChildCount() == 4);

    pool.ReleaseObject(*order[1]);
    CHECK_FALSE(order[1]->IsActive());
    CHECK(&pool.SpawnObject("widgets/spinner") == order[1]);

    // Objects with this component return to their pool when they are hidden.
    fourth.Add<ObjectPoolRelease>();
    fourth.SetActive(false);
    CHECK_FALSE(pool.IsSpawned(fourth));
    CHECK(&pool.SpawnObject("widgets/spinner") == &fourth);

    order[0]->Destroy();  // the pool must replace objects that were destroyed
    game.Hand.Step(2);
    pool.releaseAll();
    for (int i = 0; i < 4; ++i) CHECK(pool.SpawnObject("widgets/spinner").IsActive());
    CHECK(game.GetLines() == "");
    pool.ReleaseObject(scene.GetRoot().AddChild("stranger"));
    CHECK(game.TakeLines("No pool contains the object") == 1);
}

TEST_CASE("volumes are stored and shown in tenths") {
    ClientGame game;
    CHECK(AudioSettings::GetAttenuation(0.1f) == doctest::Approx(-20));
    CHECK(AudioSettings::GetAttenuation(2) == 0);
    CHECK(AudioSettings::GetAttenuation(0) == -80);

    Engine::Node& row = game.App.OpenEmptyScene("settings").GetRoot().AddChild("row");
    auto& slider = row.Add<Engine::Slider>();
    auto& label = row.AddChild("percent").Add<Engine::Label>();
    row.Add<AudioGroupAttenuationSlider>([&](AudioGroupAttenuationSlider& volume) {
        volume.setting = AudioSetting::MusicVolume;
        volume.displayText = label;
    });
    game.Hand.Step(2);
    CHECK(label.Text == "100 %");
    slider.Set(7);
    CHECK(label.Text == "70 %");
    CHECK(AudioSettings::Instance()->GetAudioSetting(AudioSetting::MusicVolume) == doctest::Approx(0.7));
    CHECK(AudioSettings::Instance()->GetAudioSetting(AudioSetting::SfxVolume) == 1);
}

TEST_CASE("music that was switched off stays off after a restart") {
    for (const float volume : {0.f, 1.f}) {
        Game game(false, true, GameOptions().SortingLayers);
        game.App.Preferences.SetFloat("Settings.Audio.Music", volume);
        Begin(game.App, {.Language = "english"});
        game.App.Audio.Play(game.App.Audio.GetSound("level/end"), {.Group = "music"});
        const std::vector<float> heard = game.App.Audio.Render(0.3f);
        CHECK(std::ranges::any_of(heard, [](float one) { return one != 0; }) == (volume > 0));
    }
}

TEST_CASE("waiting takes real time, even if the scenes are paused") {
    ClientGame game;
    PromiseTimer& timer = *PromiseTimer::Instance();
    std::string heard;
    timer.WaitFor(0.5f).Then(Engine::NoOwner, [&] { heard += "kept "; });
    const Engine::Promise<> never = timer.WaitWhile(Engine::NoOwner, [](const auto&) { return true; });
    never.Catch(Engine::NoOwner, [&](const std::exception&) { heard += "cancelled "; });
    timer.WaitUntil(Engine::NoOwner, [](const auto&) -> bool { throw std::runtime_error("lost"); })
        .Catch(Engine::NoOwner, [&](const std::exception& error) { heard += std::string(error.what()) + " "; });
    game.App.OpenEmptyScene("level").Clock.Scale = 0;
    game.Hand.Wait(0.4f);
    CHECK(heard == "lost ");
    game.Hand.Wait(0.2f);
    CHECK(heard == "lost kept ");
    CHECK(timer.Cancel(never));
    CHECK_FALSE(timer.Cancel(never));
    CHECK(heard == "lost kept cancelled ");
}

TEST_CASE("refusals are shown if the game has a text for them") {
    ClientGame game;
    struct Case {
        int Status;
        const char* Body;
        bool Debug;
        size_t Popups;
    };
    for (const Case& c : {Case{400, "friend_yourself", false, 1},
                          {400, "quit_confirmation", false, 0},  // a text of the game that no server may show
                          {400, "<b>SQL", false, 0},
                          {400, "<b>SQL", true, 1},
                          {500, "friend_yourself", false, 0}}) {
        Engine::HttpResponse response;
        response.Status = c.Status;
        response.Body = c.Body;
        const auto failed = Engine::Promise<int>::Rejected(Engine::HttpError("refused", response));
        const auto countPopups = [&] { return game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size(); };
        const size_t before = countPopups();
        c.Debug ? BadRequestPopupDebug(failed) : BadRequestPopup(failed);
        CHECK(countPopups() == before + c.Popups);
        CHECK(game.TakeLines("refused") == 1);

        bool wasOther = false, wasMissing = false;
        OnNotFound(failed, Engine::NoOwner, [&] { wasMissing = true; }).Catch(Engine::NoOwner, [&](const auto&) {
            wasOther = true;
        });
        CHECK(wasOther);
        CHECK_FALSE(wasMissing);
    }
}

TEST_CASE("developers' overrides are stored, and only change matching fields") {
    ClientGame game;
    const auto folder = std::filesystem::current_path();
    std::filesystem::create_directories(game.UserFolder);
    std::filesystem::current_path(game.UserFolder);
    ConfigOverrides overrides;
    auto& rules = overrides.GetOverrides<Gushmere::LevelConfig>();
    rules["RigPrice"] = Gushmere::Fix32(77);
    rules["Calendar"] = std::vector<int32_t>{5, 6};
    rules["rigPrice"] = Gushmere::Fix32(1);
    rules["LastMonth"] = true;
    overrides.GetOverrides<Gushmere::DeepModeLevelGenInput>()["Seed"] = uint64_t{1} << 63;
    overrides.Save();
    const ConfigOverrides loaded = ConfigOverrides::Load();
    std::filesystem::current_path(folder);

    Gushmere::LevelConfig config;
    config.LastMonth = 12;
    loaded.ApplyConfigOverrides(config);
    CHECK(config.RigPrice == Gushmere::Fix32(77));
    CHECK(config.Calendar.Values() == std::vector<int32_t>{5, 6});
    CHECK(config.LastMonth == 12);
    CHECK(game.Lines.size() == 2);
    Gushmere::DeepModeLevelGenInput input;
    loaded.ApplyConfigOverrides(input);
    CHECK(input.Seed == uint64_t{1} << 63);
}
