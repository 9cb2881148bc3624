#include "client/app/SceneSwitcher.hpp"

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

Engine::Scene& SceneSwitcher::LoadLevel() {
    Engine::App& app = GetRunningApp();
    for (Engine::Scene* scene : app.GetScenes()) {
        if (scene != &app.GetOverlay()) scene->Close();
    }
    return app.OpenScene("level");
}

}  // namespace Gushmere::Client
