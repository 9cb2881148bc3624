#pragma once
#include <memory>
#include <utility>

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Stops the scene's clock, and with it all that isn't on real time, until the last who asked for it lets go. Nobody
// else may stop it: of two who each put back what they had found, one would leave the scene frozen.
//
//   frozen = FreezeScene(GetScene());   // a member; put `frozen = {}` to let go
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
