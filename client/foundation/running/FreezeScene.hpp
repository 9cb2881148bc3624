#pragma once
#include <memory>
#include <utility>

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Stops the scene's clock, and everything that doesn't use real time, until all holders have released it. No other code
// may stop the clock: if two callers each restored the previous value, the scene could stay frozen.
//
//   frozen = FreezeScene(GetScene());   // store it in a member; `frozen = {}` releases it
[[nodiscard]] inline std::shared_ptr<const void> FreezeScene(Engine::Scene& scene) {
    struct Frozen {
        std::weak_ptr<const void> Held;
    };
    auto& held = scene.Members.GetOrAdd<Frozen>().Held;
    if (auto shared = held.lock()) return shared;
    const auto goOn = [still = Engine::Handle<Engine::Scene>(scene),
                       speed = std::exchange(scene.Clock.Scale, 0.f)](const void*) {
        if (still) still->Clock.Scale = speed;
    };
    std::shared_ptr<const void> made(static_cast<const void*>(&scene), goOn);
    held = made;
    return made;
}

}  // namespace Gushmere::Client
