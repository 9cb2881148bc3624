#include "client/level/ground/EarthGraphic.hpp"

#include "engine/app/App.hpp"

namespace Gushmere::Client {

using namespace Engine;

void EarthGraphic::Clear() {
    Colors.Clear();
    Pebbles.Clear();
    Lines.Clear();
}

void EarthGraphic::AddTriangle(const WorldTriangle& at, const Color& color) {
    constexpr float StrataSize = 32;  // world units
    Colors.AddTriangle(at[0], at[1], at[2], color);
    uint32_t points[3];
    for (size_t i = 0; i < 3; ++i) {
        points[i] = Pebbles.AddPoint(at[i], Engine::Colors::White, Vec2{at[i].X, -at[i].Y} / StrataSize);
    }
    Pebbles.AddTriangle(points[0], points[1], points[2]);
}

void EarthGraphic::SetLook(std::string_view backgroundName) {
    const Sprite* sprite = GetApp().Resources.GetSprite("levelbackgrounds/ground_" + std::string(backgroundName));
    Strata = sprite->Parts.empty() ? nullptr : sprite->Parts.front().Page;
}

void EarthGraphic::Draw(Painter& painter) {
    painter.DrawMesh(Colors, nullptr, Tint);
    if (Strata) painter.DrawMesh(Pebbles, Strata, Engine::Colors::White.WithAlpha(PebbleOpacity));
    painter.DrawMesh(Lines);
}

}  // namespace Gushmere::Client
