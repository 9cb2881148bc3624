#include "client/app/TimeManager.hpp"

#include "client/foundation/running/Singleton.hpp"
#include "engine/audio/Audio.hpp"

namespace Gushmere::Client {

namespace {

// Keeps the pause of SetPause until the scene closes.
struct PauseHolder : Engine::Component {
    TimeManager::Pause Held;
};

}  // namespace

TimeManager::Pause TimeManager::Hold() {
    if (const Pause shared = blockingPause.lock()) return shared;
    const Pause made = std::make_shared<const Pause>(HoldWorld());
    blockingPause = made;
    return made;
}

std::vector<TimeManager::Pause> TimeManager::HoldAll() {
    Engine::App& app = GetRunningApp();
    std::vector<Pause> all;
    for (Engine::Scene* scene : app.GetScenes()) {
        if (scene != &app.GetOverlay()) all.push_back(Of(*scene).Hold());
    }
    return all;
}

void TimeManager::SetPause(bool pause, bool requestedByUser, bool pauseAudio) {
    if (pause == IsGamePaused()) return;
    Engine::Node& root = scene.GetRoot();
    PauseHolder* holder = root.Get<PauseHolder>();
    (holder ? *holder : root.Add<PauseHolder>()).Held = pause ? Hold() : Pause();
    if (pause && !pauseAudio) scene.GetApp().Audio.SetPaused(false);
    if (requestedByUser) PauseRequested.Raise(*this, pause);
}

TimeManager::Pause TimeManager::HoldWorld() {
    if (const Pause shared = clockPause.lock()) return shared;
    // A handle becomes null when the scene closes, which may happen before the pause ends.
    const Engine::Handle<Engine::Scene> paused = scene;
    Engine::Audio& audio = scene.GetApp().Audio;
    const Pause made(static_cast<const void*>(this), [paused, &audio](const void*) {
        if (paused) paused->SetPaused(false);
        audio.SetPaused(false);
    });
    clockPause = made;
    scene.SetPaused(true);
    audio.SetPaused(true);
    return made;
}

}  // namespace Gushmere::Client
