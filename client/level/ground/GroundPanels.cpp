/*
 * Looks behind the ground's earth. One query samples points of a panel's triangle for a well. The
 * other converts a world rectangle to a range of cells and stops at the first opened triangle;
 * while the fog is off, it reports nothing as buried.
 */
#include "client/level/ground/GroundPanels.hpp"

#include <algorithm>
#include <cmath>

#include "client/level/LevelScript.hpp"
#include "core/level/LevelQuestions.hpp"

namespace Gushmere::Client {

const Well* FindWellBehind(LevelData& land, const GroundPanel& panel) {
    const Triangle hole = land.Ground.GetPanelTriangle(panel.Position, panel.Orientation);
    const GamePosition middle = hole.GetMeanPosition();
    for (const GamePosition corner : {hole.P1, hole.P2, hole.P3}) {
        // Each sample lies two fifths of the way from a corner to the centre, so it is inside the
        // triangle and not on an edge shared with a neighbour.
        if (const Well* well = WellAt(land, GamePosition::Lerp(corner, middle, Fix32::Ratio(2, 5)))) return well;
    }
    return nullptr;
}

bool IsBuried(LevelScript& level, const Engine::Rect& area) {
    if (!Fog::Of(level.GetScene()).IsShown) return false;
    const Ground& ground = level.level->Data().Ground;
    const float cell = ground.GroundCellSize.Float() * GushmereHelper::Of(level.GetScene()).WorldScale();
    const auto cellAt = [cell](float from, int count) {
        return std::clamp(static_cast<int>(std::floor(from / cell)), 0, count - 1);
    };
    // Columns are centred on X = 0: with 10 columns of width 2, `left` is -10 and X = -3 falls in
    // column 3. Rows count downward from Y = 0, hence the negated Y below. Areas beyond the ground
    // are clamped to its border cells.
    const float left = -static_cast<float>(ground.USize) / 2 * cell;
    const int lastU = cellAt(area.Max.X - left, ground.USize), lastV = cellAt(-area.Min.Y, ground.VSize);
    for (int v = cellAt(-area.Max.Y, ground.VSize); v <= lastV; ++v) {
        for (int u = cellAt(area.Min.X - left, ground.USize); u <= lastU; ++u) {
            if (std::ranges::any_of(ground.Cell(u, v), [](Fix32 thickness) { return thickness <= Fix32::Zero(); }))
                return false;
        }
    }
    return true;
}

}  // namespace Gushmere::Client
