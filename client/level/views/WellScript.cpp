#include "client/level/views/WellScript.hpp"

#include <cmath>

#include "client/level/Palettes.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(WellScript);

void WellScript::Bound() {
    timeOffset = GetScene().Random.Range(0.f, 100.f);
    CreateMeshes();
    Listen(Shown().WellShapeUpdated, [this](Level&, const EventArgs::WellEventArgs& args) {
        CreateMeshes();
        CheckTripled(args.GrowthFactor);
    });
    wasOil = Shown().Supply.Oil > 0;
    firstGasStorage = Shown().Storage.Gas;
}

void WellScript::CheckTripled(Fix64 factor) {
    const Fix64 storage = Shown().Storage.Gas;
    if (firstGasStorage <= 0) firstGasStorage = storage / factor;  // an oil well gets one when it's first heated
    if (wasOil && storage >= firstGasStorage * 3 && !GetLevel().IsReplay)
        AchievementManager::Instance()->EarnAchievement("ach_level_convertandtriple");
}

bool WellScript::IsEmpty() const {
    const Container& supply = Shown().Supply;
    return supply.Oil == 0 && supply.Gas == 0 && supply.Water == 0;
}

// Rows of points, each the outline brought nearer to the middle or away from it.
void WellScript::CreateMeshes() {
    const Well& well = Shown();
    const float radius = std::max(ToWorld(well.Radius), 0.01f);
    const float border = std::min(ToWorld(well.BorderThickness), 0.3f * radius);  // small caves have thin walls
    std::vector<Vec2> outline;
    for (const GamePosition& corner : well.Corners) outline.push_back(ToWorld(corner) - GetNode().GetPosition());
    if (outline.size() < 3) return;
    looksEmpty = IsEmpty();
    const std::string look = looksEmpty ? "Empty" : "Full";
    const Palettes& palettes = *Palettes::Instance();

    Mesh& mesh = rims->Mesh;
    mesh.Clear();
    const Color shadow = palettes.Get("level", "Shadow");
    const auto ring = [&](float from, float to, const Color& inside, const Color& outside, bool isLit) {
        for (size_t i = 0; i < outline.size(); ++i) {
            const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
            // The upper left of a cave's rim lies in shade, its lower right catches the light.
            const float light = isLit ? Dot((a + b).Normalized(), Vec2{0.6f, -0.8f}) : 0;
            const Color warm = Color::FromHex("#ffe9b0"), plum = Color::FromHex("#3a1730");
            const auto lit = [&](const Color& color) {
                return light > 0 ? Lerp(color, warm, light * 0.28f) : Lerp(color, plum, -light * 0.45f);
            };
            const uint32_t first = mesh.AddPoint(a * from, isLit ? lit(inside) : inside);
            mesh.AddPoint(b * from, isLit ? lit(inside) : inside);
            mesh.AddPoint(b * to, isLit ? lit(outside) : outside);
            mesh.AddPoint(a * to, isLit ? lit(outside) : outside);
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first, first + 2, first + 3);
        }
    };
    const auto row = [&](float inwards) { return 1 - inwards / radius; };
    ring(1, row(-shadowThickness), shadow, shadow.WithAlpha(0), false);
    ring(row(border), 1, palettes.Get("well", "outer" + look), palettes.Get("well", "outer" + look), true);
    ring(row(2 * border), row(border), palettes.Get("well", "inner" + look), palettes.Get("well", "inner" + look),
         true);
    const Color cave = palettes.Get("well", "background" + look);
    const uint32_t middle = mesh.AddPoint({}, cave);
    std::vector<Vec2> inside;
    for (const Vec2 corner : outline) inside.push_back(corner * row(2 * border));
    for (size_t i = 0; i < inside.size(); ++i) mesh.AddPoint(inside[i], cave);
    const auto count = static_cast<uint32_t>(inside.size());
    for (uint32_t i = 0; i < count; ++i) mesh.AddTriangle(middle, middle + 1 + i, middle + 1 + (i + 1) % count);
    const Color ink = GetApp().Resources.GetColor("ink");
    mesh.AddLine(outline, 0.18f, ink, true);
    mesh.AddLine(inside, 0.14f, ink, true);

    Rect bounds{inside[0], inside[0]};
    for (const Vec2 corner : inside) {
        bounds = {{std::min(bounds.Min.X, corner.X), std::min(bounds.Min.Y, corner.Y)},
                  {std::max(bounds.Max.X, corner.X), std::max(bounds.Max.Y, corner.Y)}};
    }
    size = bounds.Size();
    for (MeshGraphic* layer : {oil.Get(), water.Get(), gas.Get()}) {
        const auto place = [&](Vec2 point) {
            return Vec2{(point - bounds.Min).X / size.X, (point - bounds.Min).Y / size.Y};
        };
        layer->Mesh.Clear();
        layer->Mesh.AddPoint({}, Colors::White, place({}));
        for (const Vec2 corner : inside) layer->Mesh.AddPoint(corner * 0.985f, Colors::White, place(corner * 0.985f));
        for (uint32_t i = 0; i < count; ++i) layer->Mesh.AddTriangle(0, 1 + i, 1 + (i + 1) % count);
    }
}

void WellScript::Update() {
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
                                  static_cast<float>(std::fmod(GetClock().Time + timeOffset, 600.0)), size,
                                  fluid == &Container::Gas);
}

}  // namespace Gushmere::Client
