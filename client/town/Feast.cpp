#include "client/town/Feast.hpp"

#include <array>
#include <cmath>
#include <numbers>

#include "client/foundation/running/Sounds.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Feast);

const std::array Colors{Color::FromHex("#e2574c"), Color::FromHex("#f0b541"), Color::FromHex("#3f9c93"),
                        Color::FromHex("#f6e7c1"), Color::FromHex("#7f5aa2")};
const Color Shade = Color::FromHex("#3a1730");

void Feast::Begin() {
    constexpr float Paper = 9;
    flutters = Paper;
    StartRoutine(LightRockets());
}

void Feast::Update() {
    if (GetNode().GetRect().Width() != width) HangPennants();
    constexpr float Rate = 26;
    const Rect& street = GetNode().GetRect();
    if (flutters <= 0) return;
    flutters -= GetClock().Delta;
    for (due += Rate * GetClock().Delta; due >= 1; --due) {
        Random& random = GetScene().Random;
        paper->Emit(
            {.Position = {random.Range(street.Min.X, street.Max.X), street.Max.Y + 30}, .Tint = random.Choose(Colors)});
    }
}

// Hangs up lines of pennants. Each line sags between two poles.
void Feast::HangPennants() {
    const Rect& street = GetNode().GetRect();
    width = street.Width();
    Mesh& mesh = pennants->Mesh;
    mesh.Clear();
    constexpr float Height = 172;  // the distance of the pennants from the street's upper edge
    constexpr float Span = 520, Sag = 62, Drop = 60;
    constexpr float Gap = 0.16f;  // between two pennants, as a fraction of half a pennant
    constexpr size_t Flags = 9;
    const Color ink = GetApp().Resources.GetColor("ink");
    const auto lines = static_cast<size_t>(std::ceil(width / Span));
    const float length = width / static_cast<float>(lines);
    for (size_t line = 0; line < lines; ++line) {
        const auto at = [&](float share) {
            const float x = street.Min.X + length * (static_cast<float>(line) + share);
            return Vec2{x, street.Max.Y - Height - Sag * 4 * share * (1 - share)};
        };
        std::array<Vec2, 2 * Flags + 1> rope;
        for (size_t i = 0; i < rope.size(); ++i) rope[i] = at(static_cast<float>(i) / (2 * Flags));
        for (size_t i = 0; i < Flags; ++i) {
            const Vec2 top = rope[2 * i + 1], tip = top - Vec2{0, Drop};
            const Vec2 left = rope[2 * i] + (top - rope[2 * i]) * Gap,
                       right = rope[2 * i + 2] + (top - rope[2 * i + 2]) * Gap;
            const Color& color = Colors[(line * Flags + i) % Colors.size()];
            mesh.AddTriangle(left, right, tip, color);
            mesh.AddTriangle(top, right, tip, Lerp(color, Shade, 0.24f));  // the light comes from the left
            mesh.AddLine(std::array{left, right, tip}, 3.5f, ink, true);
        }
        mesh.AddLine(rope, 8, ink);
        mesh.AddLine(rope, 3.5f, Color::FromHex("#c9a06a"));
    }
}

Routine Feast::LightRockets() {
    Random& random = GetScene().Random;
    for (int i = 0; i < rockets; ++i) {
        const Rect& street = GetNode().GetRect();
        const Vec2 place{street.Min.X + street.Width() * random.Range(0.08f, 0.92f),
                         street.Min.Y + street.Height() * random.Range(0.66f, 0.86f)};
        Burst(place, random.Choose(Colors));
        const Seconds pause{random.Range(0.3f, 0.75f)};
        co_await pause;
    }
}

void Feast::Burst(Vec2 place, const Color& color) {
    constexpr int Sparks = 70;
    Random& random = GetScene().Random;
    PlaySound(*this, "town/firework", {.Volume = random.Range(0.5f, 1.f), .Pitch = random.Range(0.85f, 1.2f)});
    for (int i = 0; i < Sparks; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * (static_cast<float>(i) + random.Range(0.f, 0.8f)) / Sparks;
        // Two ranges of speed, so that the sparks form an inner and an outer ring.
        const float speed = random.Chance(0.4f) ? random.Range(250.f, 420.f) : random.Range(640.f, 760.f);
        sparks->Emit({.Position = place, .Velocity = Vec2{std::cos(angle), std::sin(angle)} * speed, .Tint = color});
    }
}

}  // namespace Gushmere::Client
