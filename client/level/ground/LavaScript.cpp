#include "client/level/ground/LavaScript.hpp"

#include <cmath>

#include "client/level/Palettes.hpp"
#include "client/level/ground/TriangleEdges.hpp"
#include "engine/app/App.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LavaScript);

namespace {
constexpr float Margin = 0.5f;  // world units around a pocket's picture
}

void LavaScript::CreateMesh() {
    const Palettes& palettes = *Palettes::Instance();
    const auto &brights = palettes.GetAll("level", "LavaBrights"), &darks = palettes.GetAll("level", "LavaDarks");
    Engine::Random& random = GetScene().Random;
    for (const LavaWell& well : GetLevel().Data().LavaWells) {
        Pocket pocket;
        pocket.Mesh = std::make_shared<Mesh>();
        std::vector<Vec2> corners;
        for (const Triangle& triangle : well.Lavas) {
            const size_t kind = static_cast<size_t>(random.Range(0, static_cast<int>(brights.size())));
            const Color colors[] = {brights[kind], darks[kind], random.Chance(0.5f) ? brights[kind] : darks[kind]};
            uint32_t points[3];
            const GamePosition at[] = {triangle.P1, triangle.P2, triangle.P3};
            for (size_t i = 0; i < 3; ++i) {
                corners.push_back(ToWorld(at[i]));
                points[i] = pocket.Mesh->AddPoint(corners.back(), colors[i]);
            }
            pocket.Mesh->AddTriangle(points[0], points[1], points[2]);
        }
        if (corners.empty()) continue;
        pocket.Area = pocket.Mesh->GetBounds().Grown(Margin);

        Node& node = GetNode().AddChild();
        const auto outline = GetOuterEdges(well.Lavas);
        const auto draw = [&](float width, const Color& color, Mesh& mesh) {
            for (const LineSegment& edge : outline) {
                const Vec2 ends[] = {ToWorld(edge.begin), ToWorld(edge.end)};
                mesh.AddLine(ends, width, color);
                mesh.AddCircle(ends[0], width / 2, color, 14);
                mesh.AddCircle(ends[1], width / 2, color, 14);
            }
        };
        Mesh& rim = node.AddChild().Add<MeshGraphic>().Mesh;
        draw(1.1f, palettes.Get("level", "LavaOutline"), rim);
        draw(0.4f, darks.back(), rim);

        const float scale = GetScene().PixelsPerUnit / 2;
        pocket.Baked = std::make_unique<RenderTarget>(static_cast<int>(pocket.Area.Width() * scale),
                                                      static_cast<int>(pocket.Area.Height() * scale), 4);
        Bake(pocket);
        Node& surface = node.AddChild();
        surface.SetPosition(pocket.Area.Centre());
        surface.SetSize(pocket.Area.Size());
        Image& image = surface.Add<Image>();
        image.Picture = pocket.Baked->GetSprite();
        pocket.Shown = image;

        Node& embers = node.AddChild();
        embers.Add<Particles>([&](Particles& particles) {
            particles.Recipe = "embers";
            particles.StartTint = palettes.Get("level", "LavaParticleColor");
            particles.SetMesh(corners);
            particles.WarmUp = 3;
        });
        pockets.push_back(std::move(pocket));
    }
    Listen(GetApp().Renderer.PicturesLost, [this] {
        for (const Pocket& pocket : pockets) Bake(pocket);
    });
}

void LavaScript::Bake(const Pocket& pocket) {
    GetApp().Renderer.Bake(*pocket.Baked, pocket.Area, [&](Painter& painter) { painter.DrawMesh(*pocket.Mesh); });
}

void LavaScript::Update() {
    const float time = static_cast<float>(std::fmod(GetClock().Time, 600.0));
    for (const Pocket& pocket : pockets) {
        const Vec2 size = pocket.Area.Size();
        pocket.Shown->Effect = Effect::Distortion(nullptr, time, {0.35f / size.X, 0.35f / size.Y});
    }
}

}  // namespace Gushmere::Client
