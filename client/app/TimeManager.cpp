#include "client/app/TimeManager.hpp"

namespace Gushmere::Client {

TimeManager& TimeManager::Of(Engine::Scene& scene) {
    TimeManager* there = scene.Members.Get<TimeManager>();
    return there ? *there : scene.Members.Add<TimeManager>(scene);
}

TimeManager::Pause TimeManager::Hold() {
    if (const Pause shared = held.lock()) return shared;
    // The last holder's end lets the scene go on; it may come after the scene's own.
    const Engine::Handle<Engine::Scene> paused = scene;
    const Pause made(static_cast<const void*>(this), [paused](const void*) {
        if (paused) paused->SetPaused(false);
    });
    held = made;
    scene.SetPaused(true);
    return made;
}

}  // namespace Gushmere::Client
