#include "client/level/ground/RockScript.hpp"

#include "client/level/Palettes.hpp"
#include "client/level/ground/TriangleEdges.hpp"
#include "engine/app/App.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RockScript);

void RockScript::CreateMesh() {
    auto* graphic = GetNode().Get<MeshGraphic>();
    Mesh& mesh = (graphic ? *graphic : GetNode().Add<MeshGraphic>()).Mesh;
    mesh.Clear();
    const Palettes& palettes = *Palettes::Instance();
    const Color ink = GetApp().Resources.GetColor("ink");
    for (const bool isHard : {false, true}) {
        const std::string name = isHard ? "HardRockColor" : "RockColor";
        Color colors[4];
        for (size_t i = 0; i < 4; ++i) colors[i] = palettes.Get("level", name + std::to_string(i + 1));
        for (const auto& body : GetLevel().Data().RockWells) {
            if (body->IsHardRock != isHard) continue;
            std::vector<Triangle> whole;
            for (size_t i = 0; i < body->Rocks.size(); ++i) {
                if (!body->IsRockDestroyed[i]) whole.push_back(body->Rocks[i]);
            }
            const auto outline = GetOuterEdges(whole);
            const auto draw = [&](float width, const Color& color, Vec2 offset) {
                for (const LineSegment& edge : outline) {
                    const Vec2 ends[] = {ToWorld(edge.begin) + offset, ToWorld(edge.end) + offset};
                    mesh.AddLine(ends, width, color);
                    mesh.AddCircle(ends[0], width / 2, color, 10);
                    mesh.AddCircle(ends[1], width / 2, color, 10);
                }
            };
            draw(0.36f, ink, {});
            // A body keeps its colours whenever it is drawn.
            Engine::Random random(static_cast<uint64_t>(static_cast<int>(body->Left + body->Right + body->Top)));
            for (const Triangle& triangle : whole) {
                const Vec2 a = ToWorld(triangle.P1), b = ToWorld(triangle.P2), c = ToWorld(triangle.P3);
                const Vec2 middle = (a + b + c) / 3;
                // Lit from the upper left.
                const auto facet = [&](Vec2 from, Vec2 to, size_t kind) {
                    const Vec2 out = ((from + to) / 2 - middle).Normalized();
                    const float light = 0.5f + 0.5f * Dot(out, Vec2{-0.6f, 0.8f});
                    const Color own = Lerp(colors[kind], colors[kind + 1], random.Value());
                    mesh.AddTriangle(from, to, middle,
                                     light > 0.5f ? Lerp(own, Color::FromHex("#ffe9b0"), (light - 0.5f) * 0.45f)
                                                  : Lerp(own, Color::FromHex("#3a1730"), (0.5f - light) * 0.7f));
                };
                facet(c, b, 0);
                facet(b, a, 1);
                facet(a, c, 2);
            }
        }
    }
}

}  // namespace Gushmere::Client
