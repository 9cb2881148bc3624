#include "client/foundation/popups/SpeechArrow.hpp"

#include <algorithm>
#include <cmath>

#include "engine/render/Camera.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(SpeechArrowAnchor);
ENGINE_COMPONENT(SkewedTextArrow);

using Engine::Vec2;

Vec2 SpeechArrowAnchor::GetPoint(const Engine::Node& space, float side) const {
    const Vec2 end = GetNode().GetTransform() * Vec2{side * size, 0};
    return space.GetTransform().Inverse() * end;
}

void SkewedTextArrow::Attach(const SpeechArrowAnchor& anchor, Vec2 speaker) {
    points = {speaker, anchor.GetPoint(GetNode(), -1), anchor.GetPoint(GetNode(), 1)};
}

void SkewedTextArrow::SetArrow(const SpeechArrowAnchor& left, const SpeechArrowAnchor& middle,
                               const SpeechArrowAnchor& right, bool openSidebar, Vec2 speaker) {
    const auto away = [&](const SpeechArrowAnchor& anchor) { return std::abs(anchor.GetCenterPos().X - speaker.X); };
    const SpeechArrowAnchor& chosen = away(middle) > away(left)                   ? left
                                      : openSidebar && away(right) < away(middle) ? right
                                                                                  : middle;
    const bool isInWorld = GetNode().GetSpace() == Engine::Space::World;
    Attach(chosen, isInWorld ? GetNode().GetTransform().Inverse() * speaker
                             : GetNode().FromPixels(GetScene().GetMainCamera()->ToPixels(speaker)));
}

// The tail leaves the window at right angles and bends towards the speaker. Its root fades into the window's paper, and
// covers the window's outline there.
void SkewedTextArrow::Draw(Engine::Painter& painter) {
    constexpr size_t Steps = 12;
    constexpr float Root = 22, Bend = 0.45f;
    const auto& [tip, left, right] = points;
    const Vec2 middle = (left + right) / 2;
    Vec2 out = Vec2{left.Y - right.Y, right.X - left.X}.Normalized();
    if (Dot(out, tip - middle) < 0) out = -out;
    const Vec2 bend = out * (Dot(out, tip - middle) * Bend);
    const auto along = [&](Vec2 from, float t) {
        return Lerp(Lerp(from, from + bend, t), Lerp(from + bend, tip, t), t);
    };
    const Engine::Color shade = Tint * Engine::Color{0.87f, 0.83f, 0.8f, 1};  // of the side away from the light
    const bool isRightShaded = right.X - right.Y > left.X - left.Y;
    const Engine::Color leftTint = isRightShaded ? Tint : shade, rightTint = isRightShaded ? shade : Tint;

    std::array<Engine::MeshPoint, 2 * (Steps + 2)> corners;
    std::array<Vec2, 2 * Steps + 1> edge;
    corners[0] = {left - out * Root, Tint.WithAlpha(0), {}};
    corners[1] = {right - out * Root, Tint.WithAlpha(0), {}};
    for (size_t i = 0; i <= Steps; ++i) {
        const float t = static_cast<float>(i) / Steps;
        edge[i] = along(left, t);
        edge[2 * Steps - i] = along(right, t);
        corners[2 * i + 2] = {along(left, t), Lerp(Tint, leftTint, std::min(1.f, 3 * t)), {}};
        corners[2 * i + 3] = {along(right, t), Lerp(Tint, rightTint, std::min(1.f, 3 * t)), {}};
    }
    std::array<uint32_t, 6 * (Steps + 1)> triangles;
    for (uint32_t i = 0; i <= Steps; ++i) {
        const uint32_t at = 2 * i;
        std::ranges::copy(std::array{at, at + 1, at + 2, at + 1, at + 3, at + 2}, triangles.begin() + 6 * i);
    }
    painter.DrawTriangles(corners, triangles);
    if (outline > 0) painter.DrawLine(edge, outline, outlineColor);
}

Engine::Rect SkewedTextArrow::GetBounds() const {
    const auto& [a, b, c] = points;
    return {{std::min({a.X, b.X, c.X}), std::min({a.Y, b.Y, c.Y})},
            {std::max({a.X, b.X, c.X}), std::max({a.Y, b.Y, c.Y})}};
}

}  // namespace Gushmere::Client
