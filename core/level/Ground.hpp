#pragma once
#include <array>
#include <optional>
#include <vector>

#include "base/Event.hpp"
#include "core/level/EventArgsForward.hpp"
#include "core/maths/Shapes.hpp"

namespace Gushmere {

struct LevelConfig;

// The four triangles of a cell, which meet in its middle. There is no 0.
enum class GroundPanelOrientation { Up = 1, Down = 2, Left = 3, Right = 4 };

struct GroundPosition {
    int U = 0;  // column, 0 at the left
    int V = 0;  // row, 0 at the top
    friend constexpr bool operator==(GroundPosition, GroundPosition) = default;
};

struct GroundPanel {
    GroundPosition Position;
    GroundPanelOrientation Orientation = GroundPanelOrientation::Up;
    friend constexpr bool operator==(const GroundPanel&, const GroundPanel&) = default;
};

// The fog over the ground: each panel's thickness starts at 1 and is worn down; at 0 or below the panel is open.
// Blows wait until somebody reads the fog, unless somebody listens to TilesUncovered. So reading it may write: two
// threads must not read the same ground.
class Ground {
public:
    Base::Event<Ground, EventArgs::GroundEventArgs> TilesUncovered;
    bool SkipFog = false;  // uncovering does nothing
    int USize = 0;
    int VSize = 0;
    Fix32 GroundCellSize;

    explicit Ground(const LevelConfig& config);

    GroundPanel GetPanel(GamePosition position) const;  // positions outside are clamped to the border cells
    Triangle GetPanelTriangle(GroundPosition position, GroundPanelOrientation orientation) const;
    GamePosition GetPanelCenter(const GroundPanel& panel) const;
    Fix32 GetPanelThickness(const GroundPanel& panel) const;
    bool FogAt(GamePosition position) const { return GetPanelThickness(GetPanel(position)) > Fix32::Zero(); }

    // Edges and middles of columns and rows, also of those beyond the ground.
    Fix32 CellLeftI(int u) const { return left + GroundCellSize * u; }
    Fix32 CellCenterI(int u) const { return CellLeftI(u) + GroundCellSize * Fix32::Half(); }
    Fix32 CellRightI(int u) const { return CellLeftI(u + 1); }
    Fix32 CellTopJ(int v) const { return GroundCellSize * v; }
    Fix32 CellMiddleJ(int v) const { return CellTopJ(v) + GroundCellSize * Fix32::Half(); }
    Fix32 CellBottomJ(int v) const { return CellTopJ(v + 1); }

    // The fractional column and row, 0 in the middle of the first cell.
    Fix32 GroundU(Fix32 i) const;
    Fix32 GroundV(Fix32 j) const;
    GamePosition UVToGamePosition(Fix32 u, Fix32 v) const;
    GamePosition UVToGamePosition(int u, int v) const;

    bool UncoverSingle(const GroundPanel& panel);
    std::optional<GroundPanel> UncoverSingle(GamePosition position);
    void DigOpen(GamePosition position);  // as UncoverSingle, for who needs no answer
    // The strength falls from `intensity` in the middle to nothing at the range; weak blows add up.
    void UncoverRange(GamePosition position, Fix32 range, Fix32 intensity);
    void UncoverSquare(GamePosition position, Fix32 width, Fix32 height, Fix32 intensity);
    // Covered panels whose middle lies in the triangle, nearest to the origin first.
    std::vector<GroundPanel> FindInConeOrdered(const Triangle& gamePosCone, GamePosition origin) const;

    // Thicknesses of one cell, in the order Up, Down, Left, Right.
    using CellThickness = std::array<Fix32, 4>;
    const std::vector<CellThickness>& Cells() const { return Settle(), cells; }  // row after row
    const CellThickness& Cell(int u, int v) const { return Cells()[static_cast<size_t>(v * USize + u)]; }
    bool IsClear(Fix32 thickness) const;  // no panel is thicker

private:
    struct Area {
        int FirstU, EndU, FirstV, EndV;
    };
    struct Blow {
        GamePosition Position;
        Fix32 Range;
        Fix32 PerRange;
        Fix32 Intensity;
        bool IsSingle = false;  // opens one panel
    };
    static auto StrengthOf(const Blow& blow);
    Area CellsAround(GamePosition position, Fix32 width, Fix32 height) const;
    // These tell `uncovered`, if there is one, which panels open.
    template <class StrengthAt>
    void Uncover(const Area& area, StrengthAt strengthAt, std::vector<GroundPanel>* uncovered) const;
    template <class StrengthAt>
    void Wear(CellThickness& cell, GroundPosition position, StrengthAt strengthAt,
              std::vector<GroundPanel>* uncovered) const;
    void Settle() const {
        if (!waiting.empty()) StrikeWaiting();
    }
    void StrikeWaiting() const;
    void AddWaiting(const Blow& blow);
    bool Has(const GroundPanel& panel) const;
    GamePosition Corner(int u, int v) const { return {CellLeftI(u), CellTopJ(v)}; }

    mutable std::vector<CellThickness> cells;
    mutable std::vector<Blow> waiting;
    Fix32 left;  // of the first column
    // Each panel's middle, from its cell's upper left corner; in the order of CellThickness.
    std::array<GamePosition, 4> middles;
};

}  // namespace Gushmere
