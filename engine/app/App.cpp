#include "engine/app/App.hpp"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/app/Guard.hpp"
#include "engine/app/Window.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/motion/Motions.hpp"
#include "engine/net/Http.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/Template.hpp"
#include "engine/storage/Secrets.hpp"
#include "engine/text/Fonts.hpp"

namespace Engine {
namespace {

constexpr float LongestFrame = 0.1f;
constexpr float BackgroundFrameRate = 15;  // frames a second while the player uses another program
// The frame rate drops to IdleFrameRate when the picture hasn't changed for SecondsUntilIdle, for example during a
// pause. Input or movement restores the full rate immediately.
constexpr float IdleFrameRate = 20, SecondsUntilIdle = 1;
// The longest time that a single frame adds to GetVisibleSeconds. A slow frame's picture only appears at its end, so
// the player hasn't seen it for the whole time.
constexpr float LongestVisibleFrame = 0.5f;

}  // namespace

// The services, in order of construction: each one may use those declared above it.
struct App::Services {
    explicit Services(App& app)
        : Secrets(app.Options.SecretsOwner),
          Resources(app.Options.DataFolder, app.Options.BuiltFolder),
          Audio(Resources),
          Motions(Resources),
          Pointers(app),
          Renderer(app, app.Window ? MakeGlDevice() : MakeNullDevice()),
          Fonts(app.Options.FontFolder.empty() ? app.Options.BuiltFolder / "fonts" : app.Options.FontFolder) {}

    Engine::Secrets Secrets;
    Engine::Http Http;
    Engine::Resources Resources;
    Engine::Audio Audio;
    Engine::Motions Motions;
    Engine::Input Input;
    Engine::Pointers Pointers;
    Engine::Renderer Renderer;
    Engine::Fonts Fonts;
    float StillSeconds = 0;  // time since the picture last changed
};

App::App(AppOptions options)
    : Options(std::move(options)),
      Screen{Options.Width,
             Options.Height,
             {{0, 0}, {static_cast<float>(Options.Width), static_cast<float>(Options.Height)}},
             96},
      Preferences(Options.UserFolder / "preferences.json"),
      Window(Options.HasWindow ? std::make_unique<Engine::Window>(Options) : nullptr),
      services(std::make_unique<Services>(*this)),
      Secrets(services->Secrets),
      Http(services->Http),
      Resources(services->Resources),
      Audio(services->Audio),
      Motions(services->Motions),
      Input(services->Input),
      Pointers(services->Pointers),
      Renderer(services->Renderer),
      Fonts(services->Fonts),
      overlay(std::make_unique<Scene>(*this, "overlay")) {
    overlay->SetActive(true);
}

App::~App() {
    std::exchange(scenes, {}).clear();
    overlay.reset();
    Members.Clear();
}

Scene& App::OpenScene(std::string_view layout, bool active) {
    auto scene = std::make_unique<Scene>(*this, std::string(layout));
    BuildTemplate(scene->GetRoot(), layout);
    scenes.push_back(std::move(scene));
    Scene& opened = *scenes.back();
    opened.SetActive(active);
    return opened;
}

Scene& App::OpenEmptyScene(std::string name) {
    scenes.push_back(std::make_unique<Scene>(*this, std::move(name)));
    scenes.back()->SetActive(true);
    return *scenes.back();
}

std::vector<Scene*> App::GetScenes() const {
    std::vector<Scene*> all;
    for (const auto& scene : scenes) all.push_back(scene.get());
    if (overlay) all.push_back(overlay.get());
    return all;
}

Scene* App::FindScene(std::string_view name) const {
    for (const auto& scene : scenes) {
        if (scene->GetName() == name && !scene->IsClosing()) return scene.get();
    }
    return nullptr;
}

int App::GetSortingLayer(std::string_view name) const {
    const auto found = std::find(Options.SortingLayers.begin(), Options.SortingLayers.end(), name);
    if (found == Options.SortingLayers.end())
        throw std::runtime_error("no sorting layer \"" + std::string(name) + "\"");
    return static_cast<int>(found - Options.SortingLayers.begin());
}

void App::Step(float realSeconds) {
    if (!Renderer.IsWaiting()) visibleSeconds += std::clamp(realSeconds, 0.f, LongestVisibleFrame);
    wallTime += std::max(realSeconds, 0.f);
    realSeconds = std::clamp(realSeconds, 0.f, LongestFrame);
    realTime += realSeconds;
    if (Window && !Window->Poll(Input, Screen)) Quit();
    Input.BeginFrame(realTime);
    DestroyClosedScenes();  // posted actions must never find a scene that was already closed
    MainThread.Drain();
    if (hadFocus && !Screen.HasFocus) {
        // The system doesn't report when a finger is lifted outside the window, so all touches end here.
        for (const Touch& touch : Input.GetTouches())
            Input.Push({.What = InputEvent::Kind::Cancel, .Touch = touch.Id, .Position = touch.Position});
        CallGuarded("FocusLost", [&] { FocusLost.Raise(*this, 0); });
    }
    if (!hadFocus && Screen.HasFocus) CallGuarded("FocusGained", [&] { FocusGained.Raise(*this, 0); });
    hadFocus = Screen.HasFocus;
    CallGuarded("FrameBegan", [&] { FrameBegan.Raise(*this, realSeconds); });
    Http.Step(realSeconds);
    Audio.Step(realSeconds);

    stepping.clear();
    ForEachScene([&](Scene& scene) {
        if (scene.IsActive()) stepping.push_back(&scene);
    });
    const auto each = [&](void (Scene::*stage)()) {
        for (Scene* scene : stepping) (scene->*stage)();
    };
    // While the renderer is loading pictures, scenes advance by almost no time, so that the player doesn't miss
    // anything.
    constexpr float Moment = 0.0001f;
    for (Scene* scene : stepping) scene->Advance(Renderer.IsWaiting() ? std::min(realSeconds, Moment) : realSeconds);
    Pointers.Step();
    each(&Scene::RunStarts);
    each(&Scene::RunFixedSteps);
    each(&Scene::RunUpdates);
    for (Scene* scene : stepping) scene->routines.StepFrame(scene->Clock);
    // Scenes that were opened during this frame are started now, so that their first picture is complete. Their clock
    // starts with the next frame.
    ForEachScene([&](Scene& scene) {
        if (!scene.IsActive() || std::ranges::find(stepping, &scene) != stepping.end()) return;
        stepping.push_back(&scene);
        scene.Advance(Moment);
        scene.RunStarts();
        scene.RunUpdates();
    });
    each(&Scene::RunLateUpdates);
    each(&Scene::Layout);
    Fonts.BeginFrame();
    if (Renderer.GetDevice().IsLost()) Renderer.Rebuild();
    const bool isNew = !Renderer.WaitsForCapture && Renderer.Draw();
    if (isNew && Window) Window->Present();
    services->StillSeconds = isNew || Renderer.IsWaiting() ? 0 : services->StillSeconds + realSeconds;
    for (Scene* scene : stepping) scene->routines.StepEndOfFrame();
    ForEachScene([](Scene& scene) { scene.Sweep(); });
    DestroyClosedScenes();
}

void App::DestroyClosedScenes() {
    // Closed scenes leave the list before they are destroyed, since their components may search the other scenes.
    const auto closed =
        std::stable_partition(scenes.begin(), scenes.end(), [](const auto& scene) { return !scene->IsClosing(); });
    const std::vector<std::unique_ptr<Scene>> ending(std::make_move_iterator(closed),
                                                     std::make_move_iterator(scenes.end()));
    scenes.erase(closed, scenes.end());
}

void App::Run() {
    Audio.OpenDevice();
    Renderer.LoadsInBackground = true;
    Motions.PlaysEntrances = true;
    using Clock = std::chrono::steady_clock;
    auto last = Clock::now();
    while (running) {
        const auto now = Clock::now();
        Step(std::chrono::duration<float>(now - last).count());
        last = now;
        const auto next = [&](float rate) {
            const std::chrono::duration<float> frame(1 / std::max(std::min(FrameRate, rate), 1.f));
            return now + std::chrono::duration_cast<Clock::duration>(frame);
        };
        std::this_thread::sleep_until(next(Screen.HasFocus ? FrameRate : BackgroundFrameRate));
        if (Window && Screen.HasFocus && services->StillSeconds > SecondsUntilIdle)
            Window->Wait(std::chrono::duration<float>(next(IdleFrameRate) - Clock::now()).count());
    }
    // The system may end the game at any time from now on, so the handlers of FocusLost save it. Functions that they
    // post to the main thread must run as well.
    CallGuarded("FocusLost", [&] { FocusLost.Raise(*this, 0); });
    MainThread.Drain();
}

}  // namespace Engine
