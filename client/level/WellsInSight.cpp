#include "client/level/WellsInSight.hpp"

#include <algorithm>

#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/level/LevelScript.hpp"
#include "engine/render/Camera.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

size_t CountWellsUnder(const Engine::Node& window) {
    Engine::Scene& scene = window.GetScene();
    const GushmereHelper& places = GushmereHelper::Of(scene);
    const LevelData& data = LevelScript::Of(scene).level->Data();
    const auto onWindow = [&](Engine::Vec2 world) { return window.FromPixels(scene.GetMainCamera()->ToPixels(world)); };
    return static_cast<size_t>(std::ranges::count_if(data.Wells, [&](const Well& well) {
        const Engine::Vec2 middle = places.ToWorldPosition(well.Position);
        const float radius = well.Radius.Float() * places.WorldScale();
        const Engine::Rect seen{onWindow(middle - Engine::Vec2{radius, radius}),
                                onWindow(middle + Engine::Vec2{radius, radius})};
        return !data.Ground.FogAt(well.Position) && seen.Overlaps(window.GetRect());
    }));
}

}  // namespace Gushmere::Client
