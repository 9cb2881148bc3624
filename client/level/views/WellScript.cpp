#include "client/level/views/WellScript.hpp"

#include <cmath>
#include <utility>

#include "client/foundation/looks/Palettes.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "client/level/ground/Stone.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(WellScript);

// Adds a strip along one edge of an outline. The long sides of the strip are this edge, scaled by `from` and by `to`.
static void AddPart(Mesh& mesh, Vec2 a, Vec2 b, float from, float to, const Color& inside, const Color& outside) {
    const uint32_t first = mesh.AddPoint(a * from, inside);
    mesh.AddPoint(b * from, inside);
    mesh.AddPoint(b * to, outside);
    mesh.AddPoint(a * to, outside);
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

static void AddRing(Mesh& mesh, const std::vector<Vec2>& outline, float from, float to, const Color& inside,
                    const Color& outside) {
    for (size_t i = 0; i < outline.size(); ++i)
        AddPart(mesh, outline[i], outline[(i + 1) % outline.size()], from, to, inside, outside);
}

// Adds a strip of stone along the outline, shaded as if it faced inward.
static void AddStone(Mesh& mesh, const std::vector<Vec2>& outline, float from, float to, const Color& color) {
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        const Color lit = Lit(color, -(a + b), 0.28f, 0.45f);
        AddPart(mesh, a, b, from, to, lit, lit);
    }
}

// Shades an empty cave as a hollow: its rim throws a shadow onto the wall behind, which is darkest at the upper left,
// where the light comes from, and the wall is lit at the lower right.
static void AddHollow(Mesh& mesh, const std::vector<Vec2>& inside, const Color& shadow, const Color& light) {
    constexpr float Inner = 0.3f, Darkest = 0.95f, Lightest = 0.55f;
    const auto shade = [&](Vec2 corner) {
        const float towardsLight = (corner.Y - corner.X) / (std::abs(corner.X) + std::abs(corner.Y));
        return towardsLight > -0.5f ? shadow.WithAlpha(Darkest * (towardsLight + 0.5f) / 1.5f)
                                    : light.WithAlpha(Lightest * (-towardsLight - 0.5f) / 0.5f);
    };
    for (size_t i = 0; i < inside.size(); ++i) {
        const Vec2 a = inside[i], b = inside[(i + 1) % inside.size()];
        const Color first = shade(a), second = shade(b);
        const uint32_t corner = mesh.AddPoint(a, first);
        mesh.AddPoint(b, second);
        mesh.AddPoint(b * Inner, second.WithAlpha(0));
        mesh.AddPoint(a * Inner, first.WithAlpha(0));
        mesh.AddTriangle(corner, corner + 1, corner + 2);
        mesh.AddTriangle(corner, corner + 2, corner + 3);
    }
}

void WellScript::Bound() {
    timeOffset = GetScene().Random.Range(0.f, 100.f);
    CreateMeshes();
    Listen(Shown().WellShapeUpdated, [this] {
        mustCheckCover = true;
        CreateMeshes();
        CheckTripledWell();
    });
    Listen(GetLevel().TilesUncovered(), [this] { mustCheckCover = true; });
}

void WellScript::CheckTripledWell() const {
    const WellHistory::Past& past = GetLevelScript().Wells->Of(Shown());
    if (past.HeldOil && Shown().Storage.Gas >= past.FirstGasStorage * 3 && !GetLevel().IsReplay)
        AchievementManager::Instance()->EarnAchievement("ach_level_convertandtriple");
}

bool WellScript::IsEmpty() const {
    const Container& supply = Shown().Supply;
    return supply.Oil == 0 && supply.Gas == 0 && supply.Water == 0;
}

void WellScript::CreateMeshes() {
    const Well& well = Shown();
    const float radius = std::max(ToWorld(well.Radius), 0.01f);
    const float border = std::min(ToWorld(well.BorderThickness), 0.3f * radius);  // thinner for small wells
    std::vector<Vec2> outline, inside;
    for (const GamePosition& corner : well.Corners) outline.push_back(ToWorld(corner) - GetNode().GetPosition());
    if (outline.size() < 3) return;
    const auto scaleAt = [&](float inwards) { return 1 - inwards / radius; };
    for (const Vec2 corner : outline) inside.push_back(corner * scaleAt(2 * border));

    looksEmpty = IsEmpty();
    const std::string look = looksEmpty ? "Empty" : "Full";
    const Palettes& palettes = *Palettes::Instance();
    Mesh& mesh = rims->Mesh;
    mesh.Clear();
    const Color shadow = palettes.Get("level", "Shadow");
    AddRing(mesh, outline, 1, scaleAt(-shadowThickness), shadow, shadow.WithAlpha(0));
    AddStone(mesh, outline, scaleAt(border), 1, palettes.Get("well", "outer" + look));
    AddStone(mesh, outline, scaleAt(2 * border), scaleAt(border), palettes.Get("well", "inner" + look));
    const Color cave = palettes.Get("well", "background" + look);
    const uint32_t middle = mesh.AddPoint({}, cave);
    for (const Vec2 corner : inside) mesh.AddPoint(corner, cave);
    mesh.AddFan(middle);
    if (looksEmpty) AddHollow(mesh, inside, shadow, palettes.Get("well", "innerEmpty"));
    const Color ink = GetApp().Resources.GetColor("ink");
    mesh.AddLine(outline, 0.18f, ink, true);
    mesh.AddLine(inside, 0.14f, ink, true);
    FillCave(inside);
}

void WellScript::FillCave(const std::vector<Vec2>& inside) {
    Rect bounds{inside[0], inside[0]};
    for (const Vec2 corner : inside) {
        bounds = {{std::min(bounds.Min.X, corner.X), std::min(bounds.Min.Y, corner.Y)},
                  {std::max(bounds.Max.X, corner.X), std::max(bounds.Max.Y, corner.Y)}};
    }
    size = bounds.Size();
    for (MeshGraphic* layer : {oil.Get(), water.Get(), gas.Get()}) {
        Mesh& mesh = layer->Mesh;
        const auto add = [&](Vec2 point) {
            return mesh.AddPoint(point, Colors::White,
                                 {(point - bounds.Min).X / size.X, (point - bounds.Min).Y / size.Y});
        };
        mesh.Clear();
        const uint32_t middle = add({});
        for (const Vec2 corner : inside) add(corner * 0.985f);
        mesh.AddFan(middle);
    }
}

// Returns whether the well is visible. Ground that was opened never closes again, so a visible well stays visible.
bool WellScript::IsSeen() {
    if (isSeen || !std::exchange(mustCheckCover, false)) return isSeen;
    const float reach = ToWorld(Shown().Radius) + shadowThickness;
    const Vec2 middle = GetNode().GetWorldPosition();
    isSeen = !IsBuried(GetLevelScript(), {middle - Vec2{reach, reach}, middle + Vec2{reach, reach}});
    return isSeen;
}

void WellScript::Update() {
    if (!IsSeen()) return;
    if (IsEmpty() != looksEmpty) CreateMeshes();
    ShowLayer(*oil, &Container::Oil, "oil", "oilShine");
    ShowLayer(*water, &Container::Water, "water", "waterShine");
    ShowLayer(*gas, &Container::Gas, "gas", "gasShine");
}

void WellScript::ShowLayer(MeshGraphic& layer, Fluid fluid, const char* color, const char* shine) {
    const Fix64 supply = Shown().Supply.*fluid, storage = Shown().Storage.*fluid;
    const bool isThere = supply > 0 && storage > 0;
    layer.GetNode().SetActive(isThere);
    if (!isThere) return;
    const Palettes& palettes = *Palettes::Instance();
    layer.Effect = Effect::Liquid(palettes.Get("well", color), palettes.Get("well", shine), (supply / storage).Float(),
                                  static_cast<float>(std::fmod(GetClock().WorldTime + timeOffset, 600.0)), size,
                                  fluid == &Container::Gas);
}

}  // namespace Gushmere::Client
