#pragma once
#include <memory>
#include <vector>

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Pauses a scene and silences its machines as long as at least one object requires it. A menu also blocks the player's
// input. During a speech only the world stands still, because the speaker may be waiting for the player to build
// something.
//
//   pause = TimeManager::Of(GetScene()).Hold();   // store it in a member; `pause = {}` releases it
//
// Scene::PauseChanged is raised when the scene is paused or continues.
class TimeManager {
public:
    using Pause = std::shared_ptr<const void>;

    explicit TimeManager(Engine::Scene& scene) : scene(scene) {}
    static TimeManager& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<TimeManager>(scene); }

    [[nodiscard]] Pause Hold();
    [[nodiscard]] Pause HoldWorld();
    [[nodiscard]] static std::vector<Pause> HoldAll();  // pauses all open scenes except the overlay
    bool IsGamePaused() const { return scene.IsPaused(); }
    // Pause the scene, or let it continue unless somebody else still holds it. Without `pauseAudio`, the sound goes on.
    void SetPause(bool pause, bool requestedByUser, bool pauseAudio);
    void TogglePause() { SetPause(!IsGamePaused(), true, true); }
    // Raised by SetPause if the player asked for the change; passes whether the scene pauses.
    Base::Event<TimeManager, bool> PauseRequested;
    bool BlocksPointer() const { return !blockingPause.expired(); }

private:
    Engine::Scene& scene;
    std::weak_ptr<const void> clockPause, blockingPause;
};

}  // namespace Gushmere::Client
