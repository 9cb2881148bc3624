#pragma once
#include <memory>

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Whether the game of a scene stands still, and its machines are silent. It does as long as anyone holds it. A menu
// stops the player's hand, too; somebody who speaks stops only the clock, for he may wait for what the player builds.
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
    [[nodiscard]] Pause HoldClock();
    bool IsGamePaused() const { return scene.IsPaused(); }
    bool StopsHand() const { return !hand.expired(); }

private:
    Engine::Scene& scene;
    std::weak_ptr<const void> held, hand;
};

}  // namespace Gushmere::Client
