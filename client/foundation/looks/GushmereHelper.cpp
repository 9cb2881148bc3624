#include "client/foundation/looks/GushmereHelper.hpp"

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

GushmereHelper& GushmereHelper::Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<GushmereHelper>(); }

float GushmereHelper::WorldScale() const {
    return Config.CameraTargetWidth / Config.PixelsPerUnit / (2 * Config.LevelHalfWidth);
}

Engine::Vec2 GushmereHelper::ToVec2(GamePosition p) { return {p.I.Float(), -p.J.Float()}; }

Engine::Vec2 GushmereHelper::ToWorldPosition(GamePosition p) const { return ToVec2(p * Fix32(WorldScale())); }

GamePosition GushmereHelper::ToGamePosition(Engine::Vec2 v) const {
    const float unitsPerWorld = 2 * Config.LevelHalfWidth / (Config.CameraTargetWidth / Config.PixelsPerUnit);
    return GamePosition(Fix32(v.X), -Fix32(v.Y)) * Fix32(unitsPerWorld);
}

GamePosition GushmereHelper::ToGamePositionGeneral(Engine::Vec2 v) const {
    return GamePosition(Fix32(v.X), -Fix32(v.Y)) / Fix32(WorldScale());
}

}  // namespace Gushmere::Client
