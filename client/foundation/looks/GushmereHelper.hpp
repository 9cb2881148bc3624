#pragma once
#include "core/maths/GamePosition.hpp"
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// The values that determine the scale of a level on the screen.
struct CameraConfig {
    float PixelsPerUnit = 32;
    float CameraTargetWidth = 0;  // in pixels
    float LevelHalfWidth = 0;     // from the rules, in game units
    // For other editions.
    void UpdateConfig(float PPU, float CameraWidth, float HalfWidth) { *this = {PPU, CameraWidth, HalfWidth}; }
};

// Converts positions between a level and the world of its scene. The level is as wide as the camera's target area.
// Depth grows downward in the level, while y grows upward in the world. Each scene has its own instance, because a clip
// may be visible beside the level:
//
//   GushmereHelper& place = GushmereHelper::Of(GetScene());       // any code of the scene; made on first use
//   GetNode().SetPosition(place.ToWorldPosition(rig.Position));
//   const float width = length.Float() * place.WorldScale();
//
// The camera sets the first two values of Config, the level sets the third. Positions can only be converted afterwards.
class GushmereHelper {
public:
    static GushmereHelper& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<GushmereHelper>(); }
    CameraConfig Config;

    float WorldScale() const;  // world units per game unit
    Engine::Vec2 ToWorldPosition(GamePosition p) const { return ToVec2(p * Fix32(WorldScale())); }
    // Converts a position in the scene, such as the pointer's, to a position in the level.
    GamePosition ToGamePosition(Engine::Vec2 v) const;
    // Converts like ToGamePosition, but divides instead of multiplying, so the result may be rounded differently.
    GamePosition ToGamePositionGeneral(Engine::Vec2 v) const;  // for other editions
    // Converts the type without scaling.
    static Engine::Vec2 ToVec2(GamePosition p) { return {p.I.Float(), -p.J.Float()}; }
};

}  // namespace Gushmere::Client
