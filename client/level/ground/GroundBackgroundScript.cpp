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
    for (int v = 0; v < ground.VSize; ++v) {
        for (int u = 0; u < ground.USize; ++u) {
            for (const WorldTriangle& triangle : GetCellTriangles(ground, GushmereHelper::Of(GetScene()), u, v)) {
                earth.AddTriangle(triangle, random.Choose(colors));
            }
        }
    }
}

}  // namespace Gushmere::Client
