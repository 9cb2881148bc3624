#pragma once
#include <array>

#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/level/ground/EarthGraphic.hpp"
#include "core/level/LevelData.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

class LevelScript;

inline constexpr std::array PanelOrientations{GroundPanelOrientation::Up, GroundPanelOrientation::Down,
                                              GroundPanelOrientation::Left, GroundPanelOrientation::Right};

// Returns the four triangles of a cell in the order of PanelOrientations. Each begins with the cell's centre. Cells may
// be outside the ground.
inline std::array<WorldTriangle, 4> GetCellTriangles(const Ground& ground, const GushmereHelper& place, int u, int v) {
    const float cell = ground.GroundCellSize.Float() * place.WorldScale();
    const float left = (static_cast<float>(u) - static_cast<float>(ground.USize) / 2) * cell;
    const float top = -static_cast<float>(v) * cell;
    const Engine::Vec2 topLeft{left, top}, topRight{left + cell, top}, lowLeft{left, top - cell},
        lowRight{left + cell, top - cell}, middle{left + cell / 2, top - cell / 2};
    return {WorldTriangle{middle, topRight, topLeft}, WorldTriangle{middle, lowLeft, lowRight},
            WorldTriangle{middle, topLeft, lowLeft}, WorldTriangle{middle, lowRight, topRight}};
}

// Returns the well behind this triangle of the ground, or null.
const Well* FindWellBehind(LevelData& land, const GroundPanel& panel);

// Whether unexplored earth is drawn. Developers can hide it.
struct Fog {
    bool IsShown = true;
    static Fog& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<Fog>(); }
};

// Returns whether unexplored earth hides the whole area from the player.
bool IsBuried(LevelScript& level, const Engine::Rect& area);

}  // namespace Gushmere::Client
