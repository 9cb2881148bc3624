#include "client/campaign/TownEvents.hpp"

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

TownEvents& TownEvents::Of(Engine::Scene& scene) {
    if (auto* found = scene.Members.Get<TownEvents>()) return *found;
    return scene.Members.Add<TownEvents>();
}

}  // namespace Gushmere::Client
