#pragma once
#include <memory>

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Whether the game of a scene stands still, and its machines are silent. It does as long as anyone holds it: menus, the
// intro, dialogs.
//
//   pause = TimeManager::Of(GetScene()).Hold();   // a member; put `pause = {}` to let go
//
// Scene::PauseChanged tells of changes.
class TimeManager {
public:
    using Pause = std::shared_ptr<const void>;

    explicit TimeManager(Engine::Scene& scene) : scene(scene) {}
    static TimeManager& Of(Engine::Scene& scene);

    [[nodiscard]] Pause Hold();
    bool IsGamePaused() const { return scene.IsPaused(); }

private:
    Engine::Scene& scene;
    std::weak_ptr<const void> held;
};

}  // namespace Gushmere::Client
