/*
 * Builds one mesh for all the rock in the level. Each body gets an ink outline around its
 * remaining triangles, then three shaded facets per triangle. Everything is rebuilt on each call,
 * and the existing graphic is reused.
 */
#include "client/level/ground/RockScript.hpp"

#include "client/foundation/looks/Palettes.hpp"
#include "client/level/ground/Stone.hpp"
#include "client/level/ground/TriangleEdges.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RockScript);

void RockScript::CreateMesh() {
    auto* graphic = GetNode().Get<MeshGraphic>();
    Mesh& mesh = (graphic ? *graphic : GetNode().Add<MeshGraphic>()).Mesh;
    mesh.Clear();
    // Later triangles cover earlier ones in the mesh, so hard bodies are added in the second pass.
    for (const bool isHard : {false, true}) {
        for (const auto& body : GetLevel().Data().RockWells) {
            if (body->IsHardRock == isHard) AddBody(mesh, *body);
        }
    }
}

void RockScript::AddBody(Mesh& mesh, const RockWell& body) {
    // Destroyed triangles are left out before the outline is made, so the edges of a blasted hole
    // are outlined too. `IsRockDestroyed` runs parallel to `Rocks`.
    std::vector<Triangle> whole;
    for (size_t i = 0; i < body.Rocks.size(); ++i) {
        if (!body.IsRockDestroyed[i]) whole.push_back(body.Rocks[i]);
    }
    AddOutline(mesh, GetOuterEdges(whole), GushmereHelper::Of(GetScene()), 0.36f, GetApp().Resources.GetColor("ink"),
               10);
    Color colors[4];
    for (size_t i = 0; i < 4; ++i) {
        const std::string name = (body.IsHardRock ? "HardRockColor" : "RockColor") + std::to_string(i + 1);
        colors[i] = Palettes::Instance()->Get("level", name);
    }
    // The seed depends on the rock's position, so its colours never change.
    Engine::Random random(static_cast<uint64_t>(static_cast<int>(body.Left + body.Right + body.Top)));
    for (const Triangle& triangle : whole) {
        const Vec2 a = ToWorld(triangle.P1), b = ToWorld(triangle.P2), c = ToWorld(triangle.P3);
        const Vec2 middle = (a + b + c) / 3;
        // A facet joins one edge to the triangle's centre and is lit as if it faced outward across
        // that edge. Its colour is a random mix of two neighbouring palette entries; kind 2 mixes
        // the third and fourth, so kinds must stay below 3.
        const auto facet = [&](Vec2 from, Vec2 to, size_t kind) {
            const Color own = Lerp(colors[kind], colors[kind + 1], random.Value());
            mesh.AddTriangle(from, to, middle, Lit(own, (from + to) / 2 - middle, 0.225f, 0.35f));
        };
        facet(c, b, 0);
        facet(b, a, 1);
        facet(a, c, 2);
    }
}

}  // namespace Gushmere::Client
