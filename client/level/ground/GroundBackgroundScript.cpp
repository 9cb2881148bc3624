#include "client/level/ground/GroundBackgroundScript.hpp"

#include "client/level/Palettes.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(GroundBackgroundScript);

void GroundBackgroundScript::CreateMesh() {
    const LevelScript& script = GetLevelScript();
    const Ground& ground = GetLevel().Data().Ground;
    const auto& colors = Palettes::Instance()->GetAll(script.GetBackgroundName(), "ground");
    auto& earth = GetNode().Add<EarthGraphic>();
    earth.SetLook(script.GetBackgroundName());
    Engine::Random random = GetScene().Random;
    const Engine::Color deep = Engine::Color::FromHex("#3a1730");
    for (int v = 0; v < ground.VSize; ++v) {
        const float shade = 0.22f * static_cast<float>(v) / static_cast<float>(ground.VSize);
        for (int u = 0; u < ground.USize; ++u) {
            for (const WorldTriangle& triangle : GetCellTriangles(ground, GushmereHelper::Of(GetScene()), u, v)) {
                earth.AddTriangle(triangle, Lerp(random.Choose(colors), deep, shade));
            }
        }
    }
}

}  // namespace Gushmere::Client
