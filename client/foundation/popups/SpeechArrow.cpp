#include "client/foundation/popups/SpeechArrow.hpp"

#include <algorithm>
#include <cmath>

#include "engine/render/Camera.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(SpeechArrowAnchor);
ENGINE_COMPONENT(SkewedTextArrow);

using Engine::Vec2;

Vec2 SpeechArrowAnchor::GetPoint(const Engine::Node& space, float side) const {
    const Vec2 end = GetNode().GetTransform() * Vec2{side * size, 0};
    return space.GetTransform().Inverse() * end;
}

void SkewedTextArrow::Attach(const SpeechArrowAnchor& anchor, Vec2 speaker, float mostLean) {
    points = {speaker, anchor.GetPoint(GetNode(), -1), anchor.GetPoint(GetNode(), 1)};
    constexpr float Corner = 70;
    const Engine::Rect& window = GetNode().GetRect();
    // The arrow is only moved if it begins within this distance of the window's upper or lower edge. Elsewhere, a moved
    // arrow would cover the text.
    constexpr float Edge = 45;
    const Vec2 base = anchor.GetPoint(GetNode());
    const bool isOnSide = std::min(base.Y - window.Min.Y, window.Max.Y - base.Y) > Edge;
    if (isOnSide || window.Width() <= 2 * Corner) return;
    const float lean = mostLean * std::abs(speaker.Y - base.Y);
    const float near = std::clamp(base.X, speaker.X - lean, speaker.X + lean);
    const float moved = near == base.X ? 0 : std::clamp(near, window.Min.X + Corner, window.Max.X - Corner) - base.X;
    points[1].X += moved;
    points[2].X += moved;
    // An arrow near the panel's edge would be too thin if its tip were far to the side, so the tip is moved closer.
    const float away = std::abs(speaker.Y - base.Y);
    if (away < Corner) points[0].X = std::clamp(speaker.X, base.X + moved - away / 2, base.X + moved + away / 2);
    // The maximum length of the arrow. Without this limit, it would cross the whole street on tall screens.
    constexpr float Longest = 330;
    const Vec2 foot = (points[1] + points[2]) / 2;
    const float length = Engine::Distance(points[0], foot);
    if (length > Longest) points[0] = foot + (points[0] - foot) * (Longest / length);
}

void SkewedTextArrow::SetArrow(const SpeechArrowAnchor& left, const SpeechArrowAnchor& middle,
                               const SpeechArrowAnchor& right, bool openSidebar, Vec2 speaker) {
    const auto away = [&](const SpeechArrowAnchor& anchor) { return std::abs(anchor.GetCenterPos().X - speaker.X); };
    const SpeechArrowAnchor& chosen = away(middle) > away(left)                   ? left
                                      : openSidebar && away(right) < away(middle) ? right
                                                                                  : middle;
    if (GetNode().GetSpace() == Engine::Space::World) {
        Attach(chosen, GetNode().GetTransform().Inverse() * speaker);
    } else if (const Engine::Camera* camera = GetScene().GetMainCamera()) {
        // The arrow towards a speaker far below is short and only shows the direction. Hint is its length, and Upright
        // limits its slant.
        constexpr float Hint = 76, Upright = 0.1f;
        Vec2 tip = GetNode().FromPixels(camera->ToPixels(speaker));
        tip.Y = std::max(tip.Y, chosen.GetPoint(GetNode()).Y - Hint);
        Attach(chosen, tip, Upright);
    }
}

void SkewedTextArrow::Draw(Engine::Painter& painter) {
    const auto& [tip, left, right] = points;
    const std::array<Engine::MeshPoint, 3> corners{{{tip, Tint, {}}, {left, Tint, {}}, {right, Tint, {}}}};
    painter.DrawTriangles(corners);
    if (outline > 0) painter.DrawLine(std::array{left, tip, right}, outline, outlineColor);
}

Engine::Rect SkewedTextArrow::GetBounds() const {
    const auto& [a, b, c] = points;
    return {{std::min({a.X, b.X, c.X}), std::min({a.Y, b.Y, c.Y})},
            {std::max({a.X, b.X, c.X}), std::max({a.Y, b.Y, c.Y})}};
}

}  // namespace Gushmere::Client
