#include "client/hud/SpillageScreenIndicator.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(SpillageScreenIndicator);

void SpillageScreenIndicator::Update() {
    const auto& rigs = GetLevel().Data().Rigs;
    Fix32 longest;
    for (const Rig& rig : rigs) longest = std::max(longest, rig.OverflowTimer);
    const bool warns = longest > Fix32::Zero();
    gradients->GetNode().SetActive(warns);
    if (!warns) {
        pulseTime = 0;  // each warning begins at its darkest
        return;
    }
    DrawGradients();
    const float wave = std::cos(2 * std::numbers::pi_v<float> * pulseTime / pulsePeriod);
    const bool isSpilling = longest >= GetLevel().Config().RigTimer;
    gradients->Tint = Color{isSpilling ? 1.f : 0.f, 0, 0, wave * 0.5f + 0.5f};
    pulseTime += GetClock().Delta;
}

void SpillageScreenIndicator::DrawGradients() {
    const Rect& outer = GetNode().GetRect();
    if (outer == drawn) return;
    drawn = outer;
    const Rect inner{outer.Min + Vec2{depth, depth}, outer.Max - Vec2{depth, depth}};
    Mesh& mesh = gradients->Mesh;
    mesh.Clear();
    for (const auto& [rect, alpha] : {std::pair{outer, 0.65f}, std::pair{inner, 0.f}}) {
        for (const Vec2 corner : {rect.Min, Vec2{rect.Max.X, rect.Min.Y}, rect.Max, Vec2{rect.Min.X, rect.Max.Y}})
            mesh.AddPoint(corner, {1, 1, 1, alpha});
    }
    for (uint32_t i = 0; i < 4; ++i) {
        const uint32_t next = (i + 1) % 4;
        mesh.AddTriangle(i, next, 4 + i);
        mesh.AddTriangle(next, 4 + next, 4 + i);
    }
}

}  // namespace Gushmere::Client
