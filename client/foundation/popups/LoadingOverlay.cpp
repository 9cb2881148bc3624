#include "client/foundation/popups/LoadingOverlay.hpp"

#include "client/foundation/looks/Lifetimes.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

Engine::Node& LoadingOverlay::Display(float timeoutSeconds) {
    Engine::App& app = GetRunningApp();
    Engine::Scene* current = &app.GetOverlay();
    for (Engine::Scene* scene : app.GetScenes()) {
        if (scene != &app.GetOverlay() && scene->IsActive() && !scene->IsClosing()) current = scene;
    }
    Engine::Node& overlay = current->GetRoot().AddTemplate("Prefabs/LoadingIndicator");
    if (timeoutSeconds > 0) overlay.Add<DestroySelf>([&](DestroySelf& end) { end.DelaySeconds = timeoutSeconds; });
    return overlay;
}

}  // namespace Gushmere::Client
