#include "client/level/ground/EarthGraphic.hpp"

#include <cmath>

#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/Clock.hpp"

namespace Gushmere::Client {

using namespace Engine;

void EarthGraphic::Clear() {
    Colors.Clear();
    Pebbles.Clear();
    Lines.Clear();
    for (Mesh& glints : Glints) glints.Clear();
}

void EarthGraphic::AddTriangle(const WorldTriangle& at, const Color& color) {
    constexpr float StrataSize = 32;  // the size of the pattern, in world units
    Colors.AddTriangle(at[0], at[1], at[2], color);
    uint32_t points[3];
    for (size_t i = 0; i < 3; ++i) {
        points[i] = Pebbles.AddPoint(at[i], Engine::Colors::White, Vec2{at[i].X, -at[i].Y} / StrataSize);
    }
    Pebbles.AddTriangle(points[0], points[1], points[2]);
    if (GlintOpacity == 0) return;
    // Chooses the triangles that glint by their position only, so that the same ones glint when the mesh is created
    // again.
    const Vec2 middle = (at[0] + at[1] + at[2]) / 3;
    const auto mark =
        static_cast<uint32_t>(static_cast<int>(std::lround(middle.X * 37 + middle.Y * 131))) * 2654435761u;
    if (const size_t group = (mark >> 24) % 6; group < Glints.size()) {
        Glints[group].AddTriangle(at[0], at[1], at[2], Color::FromHex("#ffe2a8"));
    }
}

void EarthGraphic::SetLook(std::string_view backgroundName) {
    const Sprite* sprite = GetApp().Resources.GetSprite("levelbackgrounds/ground_" + std::string(backgroundName));
    Strata = sprite->Parts.empty() ? nullptr : sprite->Parts.front().Page;
}

void EarthGraphic::Draw(Painter& painter) {
    painter.DrawMesh(Colors, nullptr, Tint);
    if (Strata) painter.DrawMesh(Pebbles, Strata, Engine::Colors::White);
    // The glints change in steps of 1/6 second, so that the drawn earth can be reused in all frames of a step.
    constexpr double StepsPerSecond = 6;
    const double time = std::floor(GetClock().WorldTime * StepsPerSecond) / StepsPerSecond;
    for (size_t i = 0; i < Glints.size() && GlintOpacity > 0; ++i) {
        const double phase = time * 0.9 + static_cast<double>(i) * 2.1;
        const float light = 0.5f + 0.5f * static_cast<float>(std::sin(phase));
        painter.DrawMesh(Glints[i], nullptr, Engine::Colors::White.WithAlpha(light * GlintOpacity));
    }
    painter.DrawMesh(Lines);
}

}  // namespace Gushmere::Client
