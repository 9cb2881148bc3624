#pragma once
#include <array>
#include <optional>
#include <vector>

#include "base/Event.hpp"
#include "core/level/EventArgs.hpp"
#include "core/maths/Shapes.hpp"

namespace Gushmere {

struct LevelConfig;

// The four triangles of a cell, which meet in its centre. The values begin with 1.
enum class GroundPanelOrientation { Up = 1, Down = 2, Left = 3, Right = 4 };

struct GroundPosition {
    int U = 0;  // the column, counted from the left
    int V = 0;  // the row, counted from the top
    friend constexpr bool operator==(GroundPosition, GroundPosition) = default;
};

struct GroundPanel {
    GroundPosition Position;
    GroundPanelOrientation Orientation = GroundPanelOrientation::Up;
    friend constexpr bool operator==(const GroundPanel&, const GroundPanel&) = default;
};

// The fog over the ground. Each panel's thickness begins with 1 and is reduced until the panel opens at 0. Uncovering
// is deferred until the fog is read, unless TilesUncovered has subscribers. Reading can therefore modify the object, so
// two threads must not read the same ground. Functions that the game doesn't call are there for tools.
class Ground {
public:
    Base::Event<Ground, EventArgs::GroundEventArgs> TilesUncovered;
    bool SkipFog = false;  // if true, the fog is never removed, and the ground stays covered
    int USize = 0;
    int VSize = 0;
    Fix32 GroundCellSize;

    explicit Ground(const LevelConfig& config);

    // Returns the panel at this position. If the position is outside the ground, returns a panel of the nearest cell at
    // the border.
    GroundPanel GetPanel(GamePosition position) const;
    Triangle GetPanelTriangle(GroundPosition position, GroundPanelOrientation orientation) const;
    GamePosition GetPanelCenter(const GroundPanel& panel) const;
    Fix32 GetPanelThickness(const GroundPanel& panel) const;
    bool FogAt(GamePosition position) const { return GetPanelThickness(GetPanel(position)) > Fix32::Zero(); }

    // These functions return the edges and centres of columns and rows. They also accept indices outside the ground.
    Fix32 CellLeftI(int u) const { return left + GroundCellSize * u; }
    Fix32 CellCenterI(int u) const { return CellLeftI(u) + GroundCellSize * Fix32::Half(); }
    Fix32 CellRightI(int u) const { return CellLeftI(u + 1); }
    Fix32 CellTopJ(int v) const { return GroundCellSize * v; }
    Fix32 CellMiddleJ(int v) const { return CellTopJ(v) + GroundCellSize * Fix32::Half(); }
    Fix32 CellBottomJ(int v) const { return CellTopJ(v + 1); }

    // Returns the column of a position, with fractions. 0 is the centre of the first column.
    Fix32 GroundU(Fix32 i) const;
    Fix32 GroundV(Fix32 j) const;
    GamePosition UVToGamePosition(Fix32 u, Fix32 v) const;
    GamePosition UVToGamePosition(int u, int v) const;

    bool UncoverSingle(const GroundPanel& panel);
    std::optional<GroundPanel> UncoverSingle(GamePosition position);
    void DigOpen(GamePosition position);  // uncovers one panel, at the latest when the cells are next read
    // Reduces the fog around a position. The effect is strongest in the centre and ends at `range`. Repeated weak
    // effects add up.
    void UncoverRange(GamePosition position, Fix32 range, Fix32 intensity);
    void UncoverSquare(GamePosition position, Fix32 width, Fix32 height, Fix32 intensity);
    // Returns the covered panels whose centre lies in the triangle, nearest to the origin first.
    std::vector<GroundPanel> FindInConeOrdered(const Triangle& gamePosCone, GamePosition origin) const;

    // The thickness of a cell's panels, in the order Up, Down, Left, Right.
    using CellThickness = std::array<Fix32, 4>;
    const std::vector<CellThickness>& Cells() const { return UpdateCells(), cells; }  // row by row
    const CellThickness& Cell(int u, int v) const { return Cells()[static_cast<size_t>(v * USize + u)]; }
    bool IsClear(Fix32 thickness) const;  // whether no panel is thicker than `thickness`

private:
    struct Area {
        int FirstU, EndU, FirstV, EndV;
    };
    struct Blow {
        GamePosition Position;
        Fix32 Range;
        Fix32 InverseRange;
        Fix32 Intensity;
        bool IsSingle = false;  // whether only one triangle of the ground is affected
    };
    static auto MakeStrengthFunction(const Blow& blow);
    Area CellsAround(GamePosition position, Fix32 width, Fix32 height) const;
    // The following functions append all ground panels that they uncover to `uncovered`, unless it is null.
    template <class StrengthAt>
    void Uncover(const Area& area, StrengthAt strengthAt, std::vector<GroundPanel>* uncovered) const;
    template <class StrengthAt>
    void Wear(CellThickness& cell, GroundPosition position, StrengthAt strengthAt,
              std::vector<GroundPanel>* uncovered) const;
    void UpdateCells() const {
        if (!waiting.empty()) ApplyPendingBlows();
    }
    void ApplyPendingBlows() const;
    void AddPendingBlow(const Blow& blow);
    bool Has(const GroundPanel& panel) const;
    GamePosition Corner(int u, int v) const { return {CellLeftI(u), CellTopJ(v)}; }

    mutable std::vector<CellThickness> cells;
    mutable std::vector<Blow> waiting;
    Fix32 left;  // the left edge of the first column
    // The centre of each panel, relative to the cell's upper left corner, in the order of CellThickness.
    std::array<GamePosition, 4> middles;
};

}  // namespace Gushmere
