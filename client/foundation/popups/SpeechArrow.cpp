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
