/*
 * Fills one gallery page with ten captioned examples of effects, meshes and partly filled images,
 * and below them three windows into one small world. The page code makes a panel through
 * AddExample and hands the returned node to a helper or component that draws on it. Swimming and
 * Rings replace the effect of a Graphic that must already be on their node. BuildWorld puts its
 * objects under the scene root rather than on the page, and each View adds a camera there whose
 * film it shows on the page.
 */
#include <cmath>
#include <optional>
#include <string>

#include "engine/app/App.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

namespace {

// Distorts the Graphic on the same node with moving waves, as if it were under water.
class Swimming : public Component {
public:
    void Update() override {
        // The time is part of the effect, so the effect is set again on every update; set just
        // once, the waves would stand still.
        GetNode().Require<Graphic>().Effect = Effect::Distortion(nullptr, GetClock().Time, {0.012f, 0.02f});
    }
};
// Runs waves in three colours over the Graphic of its node, so it is added after AddFan has made
// that Graphic. The time goes in negated and halved: 4 seconds on the clock give the effect -2.
class Rings : public Component {
public:
    void Update() override {
        const auto color = [&](const char* name) { return GetApp().Resources.GetColor(name); };
        GetNode().Require<Graphic>().Effect =
            Effect::Wave(color("gold"), color("red"), color("cream"), -GetClock().Time / 2);
    }
};

const Sprite* Find(Node& page, const char* path) { return page.GetScene().GetApp().Resources.GetSprite(path); }

// Adds a dark panel with a caption and returns a node in its centre.
Node& AddExample(Node& page, Vec2 corner, Vec2 size, const std::string& name) {
    Node& panel = AddPanel(page, Rect::At(corner, size));
    panel.SetClips(true);
    panel.Require<Image>().Picture = Find(page, "ui/panel_dark");
    // The caption gets a box from 12 to 52 above the lower edge of the panel. It is added to the
    // page, while the example itself goes into the panel, which clips it.
    Label& label = AddBox(page, Rect::At(corner + Vec2{0, 12}, {size.X, 40})).Add<Label>();
    label.Text = name;
    label.FontSize = 26;
    label.Tint = page.GetScene().GetApp().Resources.GetColor("cream");
    Node& place = panel.AddChild();
    place.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    // Moves the centre up by 18 to leave room for the caption at the bottom.
    place.SetPosition({0, 18});
    return place;
}

// Gives the node a size and a picture that keeps its proportions within it. The Image is returned
// so that the caller can set an effect or a fill, or reach the node to add a component.
Image& Show(Node& place, const char* path, Vec2 size) {
    place.SetSize(size);
    return place.Add<Image>([&](Image& image) {
        image.Picture = Find(place, path);
        image.KeepsAspect = true;
    });
}

// Builds a disc of radius 100 from a middle point and 40 points on the rim, 9 degrees apart.
void AddFan(Node& place) {
    Mesh& mesh = place.Add<MeshGraphic>().Mesh;
    constexpr uint32_t Corners = 40;
    const uint32_t middle = mesh.AddPoint({}, {}, {0.5f, 1});
    for (uint32_t i = 0; i < Corners; ++i) {
        mesh.AddPoint(Vec2{100, 0}.Rotated(static_cast<float>(i) * 360 / Corners), {}, {0, 0});
    }
    // The indices count on an empty mesh: the middle is point 0 and the rim is 1 to 40. The
    // remainder closes the disc, as the last triangle with i = 39 joins points 40 and 1.
    for (uint32_t i = 0; i < Corners; ++i) mesh.AddTriangle(middle, 1 + i, 1 + (i + 1) % Corners);
}

// Draws oil prices like the charts of the stock exchange.
void AddChart(Node& place) {
    const auto color = [&](const char* name) { return place.GetScene().GetApp().Resources.GetColor(name); };
    Mesh& mesh = place.Add<MeshGraphic>().Mesh;
    // Five thin grid lines at heights -90, -45, 0, 45 and 90, the lowest of which is also the
    // floor of the coloured area.
    for (int i = 0; i < 5; ++i)
        mesh.AddQuad(Rect::At({-150, -90 + static_cast<float>(i) * 45}, {300, 2}), color("ink"));
    std::vector<Vec2> prices;
    for (int i = 0; i <= 20; ++i) {
        const auto x = static_cast<float>(i);
        // The 21 points run from x = -150 to 150, as wide as the grid. The two waves add up to at
        // most 72 either way, so a price never falls below the floor at -90.
        prices.push_back({-150 + x * 15, 50 * std::sin(x * 0.7f) + 22 * std::sin(x * 1.9f)});
    }
    for (size_t i = 1; i < prices.size(); ++i) {
        const Color below = color("gold").WithAlpha(0.25f);
        // The strip between two neighbouring prices is cut along the diagonal from the left price
        // to the floor under the right one, which gives two triangles.
        mesh.AddTriangle(prices[i - 1], prices[i], {prices[i].X, -90}, below);
        mesh.AddTriangle(prices[i - 1], {prices[i].X, -90}, {prices[i - 1].X, -90}, below);
    }
    // Added after the area so that the line covers its upper edge.
    mesh.AddLine(prices, 7, color("gold"));
}

// Draws a bent pipe, and a well of irregular shape that is filled up to a certain height.
void AddWell(Node& place) {
    const Color rock = Color::FromHex("#6b4030"), oil = Color::FromHex("#1d1416"), shine = Color::FromHex("#5a4a52");
    Mesh& mesh = place.Add<MeshGraphic>().Mesh;
    // Adds a closed uneven blob as a fan around one inner point. Whatever rises above top is
    // pressed down to it, which makes a level surface.
    const auto shape = [&](float scale, float top, const Color& color) {
        std::vector<Vec2> edge;
        for (int i = 0; i < 48; ++i) {
            const float angle = static_cast<float>(i) * 7.5f;
            // The factors are about 3 and 5 times pi / 180, so the radius makes three and five
            // whole waves in one turn and the outline meets itself. It stays between 0.74 and 1.26
            // times the scale.
            const float radius = 1 + 0.16f * std::sin(angle * 0.0524f) + 0.1f * std::cos(angle * 0.0873f);
            const Vec2 point = Vec2{radius * scale, 0}.Rotated(angle);
            edge.push_back({point.X * 1.35f, std::min(point.Y * 0.8f - 20, top)});
        }
        for (size_t i = 0; i < edge.size(); ++i)
            mesh.AddTriangle({0, -35}, edge[i], edge[(i + 1) % edge.size()], color);
    };
    // The order matters, as later shapes cover earlier ones. A top of 999 is above every point, so
    // the rock is not cut. Shine and oil have the same outline but end at 12 and 6, which leaves a
    // bright strip 6 high on the surface.
    shape(92, 999, rock);
    shape(80, 12, shine);
    shape(80, 6, oil);
    const std::vector<Vec2> pipe{{-150, 95}, {-40, 95}, {-40, 55}, {25, 55}, {25, -30}};
    // The same path is drawn twice: the narrower line on top leaves a dark rim of (24 - 14) / 2 =
    // 5 on both sides. The pipe ends at height -30, below the surface of the oil.
    mesh.AddLine(pipe, 24, Color::FromHex("#3b2114"));
    mesh.AddLine(pipe, 14, Color::FromHex("#c98a3d"));
}

// Shows a separate small scene and redraws it whenever something in it changes.
class View : public Component {
public:
    // Empty until Created, because its size in pixels comes from the node. The camera keeps a
    // pointer to it, so it has to stay where it is while that camera draws.
    std::optional<RenderTarget> Film;
    Vec2 Centre;
    float HalfHeight = 8;
    void Created() override {
        const Vec2 size = GetNode().GetRect().Size();
        Film.emplace(static_cast<int>(size.X), static_cast<int>(size.Y), 4);
        // The eye hangs from the scene root, next to the things it films, while the resulting
        // picture goes on the node of the view.
        Node& eye = GetScene().GetRoot().AddChild();
        eye.SetPosition(Centre);
        eye.Add<Camera>([&](Camera& camera) {
            camera.HalfHeight = HalfHeight;
            camera.Target = &*Film;
            camera.ClearColor = Color::FromHex("#a9cdd2");
        });
        GetNode().Add<Image>().Picture = Film->GetSprite();
    }
};

// Draws a shadow of any shape once and keeps it in a texture. The shadow is redrawn if the graphics card loses the
// texture.
class Shadow : public Component {
public:
    // Flat holds the sharp silhouette and Soft its blurred copy, which is the one shown.
    RenderTarget Flat{304, 448}, Soft{304, 448};
    void Created() override {
        Bake();
        Listen(GetApp().Renderer.PicturesLost, &Shadow::Bake);
        GetNode().Add<Image>().Picture = Soft.GetSprite();
    }

private:
    // Draws both textures from scratch, so it serves for the first time as well as after a loss.
    // The picture on the node stays the same, as only the contents of Soft are renewed.
    void Bake() {
        const Rect whole{{0, 0}, {1, 1}};
        Renderer& renderer = GetApp().Renderer;
        const Sprite* rig = GetApp().Resources.GetSprite("world/rig");
        // A black tint leaves nothing of the sprite but its outline, at 60 percent opacity.
        renderer.Bake(Flat, whole, [&](Painter& painter) { painter.DrawSprite(rig, whole, {0, 0, 0, 0.6f}); });
        // The blur reads Flat, so Flat must be finished first. It needs a second target because a
        // texture cannot be read while it is being drawn to.
        renderer.Bake(Soft, whole, [&](Painter& painter) {
            painter.SetEffect(Effect::Blur(14));
            painter.DrawSprite(Flat.GetSprite(), whole, {});
        });
    }
};

void BuildWorld(Node& root) {
    const auto add = [&](const char* path, Vec2 at) {
        Node& node = root.AddChild();
        node.SetPosition(at);
        node.Add<Image>().Picture = Find(root, path);
    };
    // Places a figure with its feet on the ground line at height 0 and plays one clip from the
    // named set.
    const auto stand = [&](const char* figure, const char* clips, const char* clip, float x) {
        Node& node = root.AddChild();
        node.SetPosition({x, 0});
        node.Add<Figure>([&](Figure& made) { made.Name = figure; });
        node.Add<ClipPlayer>([&](ClipPlayer& player) {
            player.Clips = clips;
            player.Clip = clip;
        });
    };
    add("world/cloud_0", {-14, 17});
    add("world/cloud_2", {4, 20});
    add("world/cloud_1", {17, 15});
    Mesh& earth = root.AddChild().Add<MeshGraphic>().Mesh;
    // Eight layers, each 2 thick, reach from 0 down to -16. Dividing by 7 instead of 8 lets the
    // last layer have exactly the darker colour.
    for (int depth = 0; depth < 8; ++depth) {
        const Color color = Lerp(Color::FromHex("#8a5636"), Color::FromHex("#4d2c26"), static_cast<float>(depth) / 7);
        earth.AddQuad({{-40, -2 - 2 * static_cast<float>(depth)}, {40, -2 * static_cast<float>(depth)}}, color);
    }
    stand("world/rig", "rig", "pump", -11);
    stand("world/rig_deep", "rig", "pump", 12);
    stand("world/wagon_long_red", "wagon", "stand", 1);
    stand("people/joshua", "person", "idle", -5);
    for (const float x : {-48.f, -16.f, 16.f}) add("levelbackgrounds/grass_valley", {x, 0.3f});
}

}  // namespace

GALLERY_PAGE(drawing, "Effects, meshes and cameras  特效、网格与镜头") {
    const Vec2 size{348, 300};
    // Steps of 363 and 315 are the panel size plus a gap of 15. Row 1 lies below row 0, since y
    // grows upwards.
    const auto example = [&](int column, int row, const char* name) -> Node& {
        return AddExample(page, {60 + 363 * static_cast<float>(column), 670 - 315 * static_cast<float>(row)}, size,
                          name);
    };
    Show(example(0, 0, "distortion  扭曲"), "area/valley", {300, 190}).GetNode().Add<Swimming>();
    Node& rings = example(1, 0, "wave  波纹");
    AddFan(rings);
    rings.Add<Rings>();
    Show(example(2, 0, "blur  模糊"), "area/valley", {300, 190}).Effect = Effect::Blur(9);
    Show(example(3, 0, "glow  发光"), "world/diamond", {190, 180}).Effect = Effect::Glow({1, 0.85f, 0.4f, 1}, 10);
    Show(example(4, 0, "hole  挖空"), "area/valley", {300, 190}).Effect = Effect::Hole({{-60, -50}, {70, 40}});

    AddChart(example(0, 1, "chart  图表"));
    AddWell(example(1, 1, "well and pipe  油井与管道"));
    Image& part = Show(example(2, 1, "filled  填充"), "world/rig", {150, 215});
    part.Shape = Image::Form::Filled;
    part.FillFrom = Image::From::Bottom;
    part.Fill = 0.6f;
    Image& clock = Show(example(3, 1, "round  环形"), "world/diamond", {200, 190});
    clock.Shape = Image::Form::Filled;
    clock.FillFrom = Image::From::Round;
    clock.Fill = 0.7f;
    Node& shadow = example(4, 1, "baked shadow  影子");
    shadow.SetSize({150, 215});
    Node& cast = shadow.AddChild();
    cast.SetSize({150, 215});
    // The shadow is added before the rig so that it lies behind, and its shift to the right and
    // down lets it peep out.
    cast.SetPosition({26, -8});
    cast.Add<Shadow>();
    Node& rig = shadow.AddChild();
    Show(rig, "world/rig", {150, 215});

    BuildWorld(page.GetScene().GetRoot());
    const auto view = [&](Rect area, Vec2 centre, float halfHeight) {
        AddPanel(page, {area.Min - Vec2{10, 10}, area.Max + Vec2{10, 10}});
        AddBox(page, area).Add<View>([&](View& made) {
            // Both values are set here because Created reads them when it places the camera.
            made.Centre = centre;
            made.HalfHeight = halfHeight;
        });
    };
    // A half height of 10 around y = 6 shows the world from -4 to 16. The other two look at the
    // same world more closely, at the left rig and at the wagon.
    view({{70, 40}, {1124, 325}}, {0, 6}, 10);
    view({{1159, 40}, {1487, 325}}, {-11, 6}, 7);
    view({{1522, 40}, {1850, 325}}, {1, 2.2f}, 3);
}
