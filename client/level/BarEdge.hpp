#pragma once
#include <optional>

#include "engine/render/Camera.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// The lower edge of the HUD's toolbar. The toolbar hides everything in the world above this edge.
class BarEdge {
public:
    // Returns the y coordinate of the toolbar's lower edge in the world, or nothing while there is no toolbar.
    static std::optional<float> Find(Engine::Scene& scene) {
        auto& bar = scene.Members.GetOrAdd<BarEdge>().bar;
        if (!bar) bar = scene.Find("hud/buying");
        const Engine::Camera* camera = scene.GetMainCamera();
        if (!bar || !camera || !bar->IsActiveInScene()) return {};
        const Engine::Rect area = Engine::GetScreenArea(*bar);
        return camera->ToWorld({area.Min.X, area.Min.Y}).Y;
    }

private:
    Engine::Handle<Engine::Node> bar;
};

}  // namespace Gushmere::Client
