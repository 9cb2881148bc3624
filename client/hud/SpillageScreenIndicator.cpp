#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Pulsing screen edges: dark while a rig is about to overflow, red when it does.
class SpillageScreenIndicator : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Child<MeshGraphic>, gradients), (float, pulsePeriod, 1.5f),
                     (float, depth, 100))  // the width of the gradients along the screen's edges

    void Update() override {
        const auto& rigs = GetLevel().Data().Rigs;
        Fix32 longest;
        for (const Rig& rig : rigs) longest = std::max(longest, rig.OverflowTimer);
        const bool warns = longest > Fix32::Zero();
        gradients->GetNode().SetActive(warns);
        if (!warns) {
            pulseTime = 0;  // each warning begins with the darkest colour
            return;
        }
        DrawGradients();
        const float wave = std::cos(2 * std::numbers::pi_v<float> * pulseTime / pulsePeriod);
        const bool isSpilling = longest >= GetLevel().Config().RigTimer;
        gradients->Tint = Color{isSpilling ? 1.f : 0.f, 0, 0, wave * 0.5f + 0.5f};
        if (!GetScene().IsPaused()) pulseTime += GetClock().Delta;
    }

private:
    void DrawGradients() {
        const Rect& outer = GetNode().GetRect();
        if (outer == drawn) return;
        drawn = outer;
        const Rect inner{outer.Min + Vec2{depth, depth}, outer.Max - Vec2{depth, depth}};
        Mesh& mesh = gradients->Mesh;
        mesh.Clear();
        const auto cornersOf = [](const Rect& rect) {
            return std::array{rect.Min, Vec2{rect.Max.X, rect.Min.Y}, rect.Max, Vec2{rect.Min.X, rect.Max.Y}};
        };
        const auto outside = cornersOf(outer), inside = cornersOf(inner);
        // Gives each edge its own vertices, so that only the areas of the four edges are redrawn when they change. With
        // shared vertices, everything between them would be redrawn as well.
        for (size_t i = 0; i < 4; ++i) {
            const size_t next = (i + 1) % 4;
            const Color dark{1, 1, 1, 0.65f}, clear{1, 1, 1, 0};
            const uint32_t first = mesh.AddPoint(outside[i], dark);
            mesh.AddPoint(outside[next], dark);
            mesh.AddPoint(inside[i], clear);
            mesh.AddPoint(inside[next], clear);
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first + 1, first + 3, first + 2);
        }
    }

    Rect drawn;
    float pulseTime = 0;
};
ENGINE_COMPONENT(SpillageScreenIndicator);

}  // namespace Gushmere::Client
