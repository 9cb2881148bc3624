#include "client/level/WellsInSight.hpp"

#include <algorithm>

#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/level/LevelScript.hpp"
#include "engine/render/Camera.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using Engine::Rect, Engine::Vec2;

// Returns whether the line between the two points touches the area.
bool Crosses(const Rect& area, Vec2 from, Vec2 to) {
    if (!area.Overlaps(
            {{std::min(from.X, to.X), std::min(from.Y, to.Y)}, {std::max(from.X, to.X), std::max(from.Y, to.Y)}}))
        return false;
    const auto isLeft = [&](Vec2 corner) {
        return (to.X - from.X) * (corner.Y - from.Y) > (to.Y - from.Y) * (corner.X - from.X);
    };
    const bool first = isLeft(area.Min);
    return from == to || first != isLeft(area.Max) || first != isLeft({area.Min.X, area.Max.Y}) ||
           first != isLeft({area.Max.X, area.Min.Y});
}

size_t CountPipesUnder(const Engine::Node& window) {
    const Engine::Scene& scene = window.GetScene();
    const GushmereHelper& places = GushmereHelper::Of(window.GetScene());
    const auto onWindow = [&](GamePosition at) {
        return window.FromPixels(scene.GetMainCamera()->ToPixels(places.ToWorldPosition(at)));
    };
    const auto isHidden = [&](const Pipe& pipe) {
        return !pipe.Destroyed &&
               Crosses(window.GetRect(), onWindow(pipe.StartElbow().Position), onWindow(pipe.EndElbow().Position));
    };
    return static_cast<size_t>(std::ranges::count_if(LevelScript::Of(window.GetScene()).level->Data().Pipes, isHidden));
}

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
