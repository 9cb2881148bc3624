#include "client/foundation/looks/Palettes.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "client/level/ground/Scenery.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

namespace {

constexpr int PartRows = 40;  // rows of cells in each mesh; meshes outside the view aren't drawn

// The look of the ground from a certain depth on, in deep mode. `From` is a fraction of the total depth, `Look` the
// name of a province.
struct Layer {
    float From;
    const char* Look;
};
constexpr Layer Layers[] = {{0, "deepmode"},   {0.06f, "desert"}, {0.14f, "valley"}, {0.26f, "island_dlc"},
                            {0.42f, "cliffs"}, {0.6f, "snow"},    {0.8f, "volcano"}};

}  // namespace

// Draws the uncovered earth behind all underground objects.
class GroundBackgroundScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }

    void CreateMesh() {
        const LevelScript& script = GetLevelScript();
        const Ground& ground = GetLevel().Data().Ground;
        const Palettes& palettes = *Palettes::Instance();
        const Engine::Color deep = Engine::Color::FromHex("#3a1730");
        const float height = ToWorld(GetLevel().Config().LevelHeight);
        Engine::Random random = MakeSceneryRandom(GetLevel().Data());
        const auto choose = [&](float depth) {
            if (!script.isDeepMode()) return random.Choose(palettes.GetAll(script.GetBackgroundName(), "ground"));
            const float ragged = depth + random.Range(-7.5f, 7.5f) / height;
            const char* look = Layers[0].Look;
            for (const Layer& layer : Layers) {
                if (layer.From <= ragged) look = layer.Look;
            }
            return random.Choose(palettes.GetAll(look, "ground"));
        };
        EarthGraphic* earth = nullptr;
        for (int v = 0; v < ground.VSize; ++v) {
            if (v % PartRows == 0) {
                earth = &GetNode().AddChild().Add<EarthGraphic>();
                earth->SetLook(script.GetBackgroundName());
            }
            const float depth = static_cast<float>(v) / static_cast<float>(ground.VSize);
            for (int u = 0; u < ground.USize; ++u) {
                for (const WorldTriangle& triangle : GetCellTriangles(ground, GushmereHelper::Of(GetScene()), u, v)) {
                    earth->AddTriangle(triangle,
                                       Lerp(choose(depth), deep, script.isDeepMode() ? 0.4f * depth : 0.22f * depth));
                }
            }
        }
    }
};
ENGINE_COMPONENT(GroundBackgroundScript);

}  // namespace Gushmere::Client
