/*
 * Turns the triangles of each lava pool into a node with a shadow, a rim, a distorted surface and
 * embers. The shadow and the surface are meshes rendered once into pictures; their meshes are
 * kept, so that the pictures can be rendered again when the renderer loses them. Each pool's node
 * is remembered with its area. When tiles are uncovered, only a flag is set, and the next update
 * shows or hides the pools according to the earth in front of them.
 */
#include <memory>
#include <utility>
#include <vector>

#include "client/foundation/looks/ImageEffects.hpp"
#include "client/foundation/looks/Palettes.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "client/level/ground/TriangleEdges.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/render/Texture.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

namespace {
constexpr float Margin = 0.5f;  // around each picture, in world units
}

// Draws each pool of lava as a glowing, moving picture with a rim and a shadow. The picture is created from the pool's
// triangles.
class LavaScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }

    void CreateMesh() {
        for (const LavaWell& well : GetLevel().Data().LavaWells) {
            if (!well.Lavas.empty()) AddPocket(well);
        }
        Listen(GetLevel().TilesUncovered(), [this] { mustCheckCover = true; });
        Listen(GetApp().Renderer.PicturesLost, [this] {
            for (const Baked& baked : pictures) Bake(baked);
        });
    }

    void Update() override {
        // The flag is cleared before the check, so many tiles uncovered between two updates cost
        // one pass. It starts as true, so the first update hides the pools that are still buried.
        if (!std::exchange(mustCheckCover, false)) return;
        for (const auto& [node, area] : pockets) {
            if (node) node->SetActive(!IsBuried(GetLevelScript(), area));
        }
    }

private:
    // What is needed to render a picture again: the target, the mesh and the part of the world it
    // shows. The pointer keeps the target at one address when `pictures` grows, as the image still
    // refers to its sprite.
    struct Baked {
        std::unique_ptr<RenderTarget> Picture;
        std::shared_ptr<Engine::Mesh> Mesh;
        Rect Area;
    };

    void AddPocket(const LavaWell& well) {
        const Palettes& palettes = *Palettes::Instance();
        const auto &brights = palettes.GetAll("level", "LavaBrights"), &darks = palettes.GetAll("level", "LavaDarks");
        // The seed is always the same for this lava, so its colours never change.
        Engine::Random random(well.Lavas.size());
        const auto pocket = std::make_shared<Mesh>();
        // Each run of three corners is one triangle, in world coordinates. The particles receive
        // this list as their mesh.
        std::vector<Vec2> corners;
        for (const Triangle& triangle : well.Lavas) {
            // One index serves both palettes, so there must be at least as many dark colours as
            // bright ones, and at least one of each.
            const size_t kind = static_cast<size_t>(random.Range(0, static_cast<int>(brights.size())));
            const Color colors[] = {brights[kind], darks[kind], random.Chance(0.5f) ? brights[kind] : darks[kind]};
            uint32_t points[3];
            const GamePosition at[] = {triangle.P1, triangle.P2, triangle.P3};
            for (size_t i = 0; i < 3; ++i) {
                corners.push_back(ToWorld(at[i]));
                // Points are not shared between neighbouring triangles, because each triangle has
                // its own colours: one bright corner, one dark one, and a third that is either.
                points[i] = pocket->AddPoint(corners.back(), colors[i]);
            }
            pocket->AddTriangle(points[0], points[1], points[2]);
        }

        Node& node = GetNode().AddChild();
        const GushmereHelper& place = GushmereHelper::Of(GetScene());
        const float unit = place.WorldScale();
        const auto outline = GetOuterEdges(well.Lavas);
        const auto draw = [&](float width, const Color& color, Mesh& mesh) {
            AddOutline(mesh, outline, place, width, color, 14);
        };
        // The shadow's parts overlap, so they are made transparent as a whole.
        const Color shade = palettes.Get("level", "Shadow");
        const auto shadow = std::make_shared<Mesh>();
        // Drawn opaque first, with the alpha applied to the finished picture. At an alpha of 0.5,
        // two overlapping line ends would otherwise cover 0.75 of what is behind them.
        draw(12 * unit, shade.WithAlpha(1), *shadow);
        ShowBakedMesh(node, shadow).Tint = Colors::White.WithAlpha(shade.A);
        Mesh& rim = node.AddChild().Add<MeshGraphic>().Mesh;
        draw(6 * unit, palettes.Get("level", "LavaOutline"), rim);
        // Added to the same mesh after the outline, so it lies over it. This width is in world
        // units and does not follow the world scale.
        draw(0.4f, darks.back(), rim);
        Node& surface = ShowBakedMesh(node, pocket).GetNode();
        const Vec2 size = surface.GetSize();
        // The surface's position is its centre, so half the size is subtracted to get the corner.
        // The area grows by the width of the shadow's line, so that the pool also appears when
        // only its border is uncovered.
        pockets.emplace_back(node, Rect::At(surface.GetPosition() - size / 2, size).Grown(12 * unit));
        // Dividing by the size makes the strength a share of the picture: 0.05 across for a
        // picture 7 units wide.
        surface.Add<LavaDistortion>([&](auto& swims) { swims.strength = {0.35f / size.X, 0.35f / size.Y}; });

        node.AddChild().Add<Particles>([&](Particles& particles) {
            particles.Recipe = "embers";
            particles.StartTint = palettes.Get("level", "LavaParticleColor");
            particles.SetMesh(corners);
            particles.WarmUp = 6;
        });
    }

    Image& ShowBakedMesh(Node& parent, std::shared_ptr<Mesh> mesh) {
        const Rect area = mesh->GetBounds().Grown(Margin);
        // Half the scene's resolution: at 100 pixels per unit, an area of 6 by 4 units becomes 300
        // by 200 pixels.
        const float scale = GetScene().PixelsPerUnit / 2;
        auto picture = std::make_unique<RenderTarget>(static_cast<int>(area.Width() * scale),
                                                      static_cast<int>(area.Height() * scale), 4);
        Node& node = parent.AddChild();
        node.SetPosition(area.Centre());
        node.SetSize(area.Size());
        Image& image = node.Add<Image>();
        image.Picture = picture->GetSprite();
        pictures.push_back({std::move(picture), std::move(mesh), area});
        Bake(pictures.back());
        return image;
    }

    void Bake(const Baked& baked) {
        GetApp().Renderer.Bake(*baked.Picture, baked.Area, [&](Painter& painter) { painter.DrawMesh(*baked.Mesh); });
    }

    std::vector<Baked> pictures;
    // Nodes that are hidden while earth covers their areas.
    std::vector<std::pair<Handle<Node>, Rect>> pockets;
    bool mustCheckCover = true;  // whether ground was opened since the last check for visible lava
};
ENGINE_COMPONENT(LavaScript);

}  // namespace Gushmere::Client
