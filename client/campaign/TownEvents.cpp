#include "client/campaign/TownEvents.hpp"

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

TownEvents& TownEvents::Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<TownEvents>(); }

}  // namespace Gushmere::Client
