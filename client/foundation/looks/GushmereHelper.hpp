#pragma once
#include "core/maths/GamePosition.hpp"
#include "engine/maths/Geometry.hpp"

namespace Engine {
class Scene;
}

namespace Gushmere::Client {

// What fixes the scale of a level on the screen.
struct CameraConfig {
    float PixelsPerUnit = 32;
    float CameraTargetWidth = 0;  // pixels
    float LevelHalfWidth = 0;     // of the rules, in game units
    void UpdateConfig(float PPU, float CameraWidth, float HalfWidth) { *this = {PPU, CameraWidth, HalfWidth}; }
};

// Where things of a level lie in the world of its scene, and back. The level is as wide as the camera's target; depth
// grows downwards in the level and y upwards in the world. Each scene has its own, since a clip may play beside the
// level:
//
//   GushmereHelper& place = GushmereHelper::Of(GetScene());       // any code of the scene; made on first use
//   GetNode().SetPosition(place.ToWorldPosition(rig.Position));
//   const float width = length.Float() * place.WorldScale();
//
// The camera sets the first two numbers of its Config, the level the third; until then nothing can be converted.
class GushmereHelper {
public:
    static GushmereHelper& Of(Engine::Scene& scene);
    CameraConfig Config;

    float WorldScale() const;  // world units a game unit
    Engine::Vec2 ToWorldPosition(GamePosition p) const;
    GamePosition ToGamePosition(Engine::Vec2 v) const;         // for what the player touches
    GamePosition ToGamePositionGeneral(Engine::Vec2 v) const;  // the same, but for another rounding
    static Engine::Vec2 ToVec2(GamePosition p);                // unscaled
};

}  // namespace Gushmere::Client
