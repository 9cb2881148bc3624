#include "client/foundation/looks/GushmereHelper.hpp"

namespace Gushmere::Client {

float GushmereHelper::WorldScale() const {
    return Config.CameraTargetWidth / Config.PixelsPerUnit / (2 * Config.LevelHalfWidth);
}

GamePosition GushmereHelper::ToGamePosition(Engine::Vec2 v) const {
    const float unitsPerWorld = 2 * Config.LevelHalfWidth / (Config.CameraTargetWidth / Config.PixelsPerUnit);
    return GamePosition(Fix32(v.X), -Fix32(v.Y)) * Fix32(unitsPerWorld);
}

GamePosition GushmereHelper::ToGamePositionGeneral(Engine::Vec2 v) const {
    return GamePosition(Fix32(v.X), -Fix32(v.Y)) / Fix32(WorldScale());
}

}  // namespace Gushmere::Client
