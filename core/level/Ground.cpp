/*
 * Keeps a grid of square cells with four triangular panels each and wears down their thickness
 * where the ground is uncovered. Positions are turned into cells through the left edge and the
 * cell size, and a strength function tells how much a panel loses, judged by its middle. While
 * TilesUncovered has no subscribers, DigOpen and UncoverRange only queue a Blow, and the queue is
 * replayed in order before the cells are next read or changed. With subscribers, the work is done
 * at once, because the event must list the opened panels.
 */
#include "core/level/Ground.hpp"

#include <algorithm>
#include <stdexcept>

#include "core/level/EventArgs.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/maths/Collision.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

// Turns Up (1) to Right (4) into the indices 0 to 3. An invalid 0 wraps around to the largest
// size_t, so a single check against the array's size catches values that are too low or too high.
constexpr size_t Slot(GroundPanelOrientation orientation) { return static_cast<size_t>(orientation) - 1; }

// Limits for the values of rule records, which come from files.
constexpr int64_t mostCells = 1 << 20;
// Bounds the memory for queued blows on a ground that is never read.
constexpr size_t mostWaiting = 1 << 15;

// Returns whether a cell's four panels are all open (0 or below). Uses a single branch for speed, because drills mostly
// pass through open cells.
bool IsOpen(const Ground::CellThickness& cell) {
    // Subtracting the smallest raw step makes 0 negative, while 1 becomes 0. The sign bit
    // therefore survives the AND only if all four panels are open.
    const auto below = [&](size_t i) { return Raw::Sub(cell[i].m_rawValue, 1); };
    return (below(0) & below(1) & below(2) & below(3)) < 0;
}

// Opens a panel by setting its thickness to 0. A panel that is already below 0 keeps its value.
void OpenPanel(Ground::CellThickness& cell, GroundPanelOrientation orientation) {
    Fix32& thickness = cell[Slot(orientation)];
    thickness = Fix32::Min(thickness, Fix32::Zero());
}

// Squaring a raw value doubles its fractional bits from 16 to 32, as a squared distance has them.
// Raw values from 2^31 on give the maximum instead, which keeps the product within int64_t.
Fix64 Square(int64_t raw) { return raw >= int64_t{1} << 31 ? Fix64::MaxValue() : Fix64::FromRaw(raw * raw); }

}  // namespace

Ground::Ground(const LevelConfig& config)
    : USize(Fix32::CeilToInt(config.LevelHalfWidth * 2 / config.GroundCellSize)),
      VSize(Fix32::CeilToInt(config.LevelHeight / config.GroundCellSize)),
      GroundCellSize(config.GroundCellSize) {
    // The signs are checked separately because two negative sizes would have a positive product.
    // Multiplying in 64 bits keeps the product from overflowing.
    if (USize < 0 || VSize < 0 || int64_t{USize} * VSize > mostCells) {
        throw std::invalid_argument("The ground has too many cells.");
    }
    CellThickness covered;
    covered.fill(Fix32::One());
    cells.assign(static_cast<size_t>(USize) * static_cast<size_t>(VSize), covered);

    // Centres the grid on I = 0. With a half width of 10 and cells of 3, 20 / 3 is rounded up to 7
    // columns, which span 21, so the left edge is at -10.5.
    left = -(GroundCellSize * USize) / Fix32::Two();
    // A panel's middle is 0.17 of a cell away from the cell's edge.
    const Fix32 near = GroundCellSize * Fix32::FromRaw(11141);
    const Fix32 half = GroundCellSize * Fix32::Half();
    const Fix32 far = GroundCellSize * Fix32::FromRaw(54394);
    // Must keep the order of Slot. In a cell of size 1, Up has its middle at (0.5, 0.17) and Right
    // at (0.83, 0.5).
    middles = {{{half, near}, {half, far}, {near, half}, {far, half}}};
}

Fix32 Ground::GroundU(Fix32 i) const { return (i - CellCenterI(0)) / GroundCellSize; }
Fix32 Ground::GroundV(Fix32 j) const { return (j - CellMiddleJ(0)) / GroundCellSize; }

// Reverses GroundU and GroundV, apart from rounding. Whole numbers give cell centres, and halves
// give the edges between cells.
GamePosition Ground::UVToGamePosition(Fix32 u, Fix32 v) const {
    return {CellCenterI(0) + GroundCellSize * u, CellMiddleJ(0) + GroundCellSize * v};
}
GamePosition Ground::UVToGamePosition(int u, int v) const { return {CellCenterI(u), CellMiddleJ(v)}; }

// In the last column and row, this always returns the left or upper panel: the rules require it.
GroundPanel Ground::GetPanel(GamePosition position) const {
    // The limit is the last column's left edge. With 7 columns, 6.8 becomes 6, whose fraction of 0
    // counts as far left. This also keeps the index below USize.
    const Fix32 u = TMath::Clamp((position.I - left) / GroundCellSize, Fix32::Zero(), Fix32(USize - 1));
    const Fix32 v = TMath::Clamp(position.J / GroundCellSize, Fix32::Zero(), Fix32(VSize - 1));
    const Fix32 besideI = Fix32::Fract(u) - Fix32::Half();
    const Fix32 besideJ = Fix32::Fract(v) - Fix32::Half();
    GroundPanelOrientation orientation;
    // The axis on which the position is farther from the cell's centre decides. Fractions of 0.9
    // and 0.4 give 0.4 and -0.1, so the panel is Right. On a diagonal, Up or Down wins.
    if (Fix32::Abs(besideI) > Fix32::Abs(besideJ)) {
        orientation = besideI >= 0 ? GroundPanelOrientation::Right : GroundPanelOrientation::Left;
    } else {
        orientation = besideJ >= 0 ? GroundPanelOrientation::Down : GroundPanelOrientation::Up;
    }
    return {{Fix32::FloorToInt(u), Fix32::FloorToInt(v)}, orientation};
}

Triangle Ground::GetPanelTriangle(GroundPosition position, GroundPanelOrientation orientation) const {
    const GamePosition corner = Corner(position.U, position.V);
    const Fix32 half = GroundCellSize * Fix32::Half();
    const GamePosition center = corner + GamePosition{half, half};
    const GamePosition right = corner + GamePosition{GroundCellSize, Fix32::Zero()};
    const GamePosition below = corner + GamePosition{Fix32::Zero(), GroundCellSize};
    const GamePosition opposite = corner + GamePosition{GroundCellSize, GroundCellSize};
    switch (orientation) {
        case GroundPanelOrientation::Up:
            return {corner, right, center};
        case GroundPanelOrientation::Down:
            return {below, opposite, center};
        case GroundPanelOrientation::Left:
            return {corner, below, center};
        case GroundPanelOrientation::Right:
            return {right, opposite, center};
    }
    throw std::invalid_argument("No case exists for given orientation.");
}

GamePosition Ground::GetPanelCenter(const GroundPanel& panel) const {
    if (Slot(panel.Orientation) >= middles.size()) throw std::invalid_argument("Unhandled GroundPanelOrientation");
    return Corner(panel.Position.U, panel.Position.V) + middles[Slot(panel.Orientation)];
}

bool Ground::Has(const GroundPanel& panel) const {
    const auto [u, v] = panel.Position;
    return u >= 0 && u < USize && v >= 0 && v < VSize && Slot(panel.Orientation) < middles.size();
}

Fix32 Ground::GetPanelThickness(const GroundPanel& panel) const {
    // Without this check, Has would be false for an invalid orientation, and the panel would pass
    // as open, just like one outside the ground.
    if (Slot(panel.Orientation) >= middles.size()) throw std::invalid_argument("Unhandled GroundPanelOrientation");
    return Has(panel) ? Cell(panel.Position.U, panel.Position.V)[Slot(panel.Orientation)] : Fix32::Zero();
}

// Reading the thickness first applies the queued blows, so the write below works on current cells.
// The event follows the write, so handlers already see the panel open. Unlike the overload for
// positions, this one ignores SkipFog.
bool Ground::UncoverSingle(const GroundPanel& panel) {
    if (!Has(panel) || GetPanelThickness(panel) <= Fix32::Zero()) return false;
    cells[static_cast<size_t>(panel.Position.V * USize + panel.Position.U)][Slot(panel.Orientation)] = Fix32::Zero();
    if (TilesUncovered) TilesUncovered.Raise(*this, {std::vector{panel}});
    return true;
}

std::optional<GroundPanel> Ground::UncoverSingle(GamePosition position) {
    if (SkipFog) return std::nullopt;
    const GroundPanel panel = GetPanel(position);
    return UncoverSingle(panel) ? std::optional(panel) : std::nullopt;
}

void Ground::DigOpen(GamePosition position) {
    // A ground without cells must not queue single blows, because replaying them indexes the cells
    // without a check. UncoverSingle rejects them through Has.
    if (TilesUncovered || cells.empty())
        UncoverSingle(position);
    else if (!SkipFog)
        AddPendingBlow({position, {}, {}, {}, true});
}

// Returns the range of cells around a position. The range is based on the cells' centres, so it may miss panels near
// its far edges. This can't be corrected, because recordings depend on it.
Ground::Area Ground::CellsAround(GamePosition position, Fix32 width, Fix32 height) const {
    // The ends are exclusive. Around the centre of column 5 with a width of 1.8 cells, 3.2 and 6.8
    // give columns 3 to 6. Column 7 is left out, although the middle of its left panel, at 6.67,
    // is within reach.
    return {std::max(0, Fix32::FloorToInt(GroundU(position.I - width))),
            std::min(USize, Fix32::CeilToInt(GroundU(position.I + width))),
            std::max(0, Fix32::FloorToInt(GroundV(position.J - height))),
            std::min(VSize, Fix32::CeilToInt(GroundV(position.J + height)))};
}

template <class StrengthAt>
void Ground::Wear(CellThickness& cell, GroundPosition position, StrengthAt strengthAt,
                  std::vector<GroundPanel>* uncovered) const {
    const GamePosition corner = Corner(position.U, position.V);
    const auto wear = [&](GroundPanelOrientation orientation) {
        Fix32& thickness = cell[Slot(orientation)];
        // Skipping open panels ensures that none is reported twice.
        if (thickness <= Fix32::Zero()) return;
        const Fix32 strength = strengthAt(corner + middles[Slot(orientation)]);
        // A negative strength, as beyond the range of a blow, would otherwise thicken the fog.
        if (strength <= Fix32::Zero()) return;
        // Must be compared before the subtraction. A thickness of 0.3 and a strength of 0.5 report
        // the panel and leave -0.2, which counts as open.
        if (strength >= thickness && uncovered) uncovered->push_back({position, orientation});
        thickness -= strength;
    };
    // This order differs from that of the slots and determines the order of the panels in the
    // event.
    wear(GroundPanelOrientation::Up);
    wear(GroundPanelOrientation::Left);
    wear(GroundPanelOrientation::Right);
    wear(GroundPanelOrientation::Down);
}

// Doesn't apply queued blows itself, because ApplyPendingBlows calls it. Other callers must call
// UpdateCells first.
template <class StrengthAt>
void Ground::Uncover(const Area& area, StrengthAt strengthAt, std::vector<GroundPanel>* uncovered) const {
    for (int v = area.FirstV; v < area.EndV; ++v) {
        for (int u = area.FirstU; u < area.EndU; ++u) {
            CellThickness& cell = cells[static_cast<size_t>(v * USize + u)];
            if (!IsOpen(cell)) Wear(cell, {u, v}, strengthAt, uncovered);
        }
    }
}

auto Ground::MakeStrengthFunction(const Blow& blow) {
    // The effect decreases to 0 at a distance of 1 / InverseRange. Farther panels are skipped, which saves computing
    // square roots.
    const int64_t k = blow.InverseRange.m_rawValue;
    // With a negative intensity, the strength beyond the range is positive, as two negative
    // factors meet, so those panels must not be skipped.
    const bool fades = k > 0 && blow.Intensity >= Fix32::Zero();
    // Computes 1 / InverseRange in raw units, rounded up so that no panel that still loses
    // something is skipped. An InverseRange of 0.5 is 32768 raw, which gives 131072, or 2.0, and a
    // squared reach of 4.
    const Fix64 reach = fades ? Square(((int64_t{1} << 32) + k - 1) / k) : Fix64::MaxValue();
    return [=](GamePosition middle) {
        const Fix64 squared = middle.DistanceToSquared(blow.Position);
        if (fades && squared >= reach) return Fix32::Zero();
        return (Fix32::One() - blow.InverseRange * Fix64::Sqrt32(squared)) * blow.Intensity;
    };
}

void Ground::UncoverRange(GamePosition position, Fix32 range, Fix32 intensity) {
    if (SkipFog) return;
    const Blow blow{position, range, Fix32::One() / range, intensity};
    if (!TilesUncovered) {
        AddPendingBlow(blow);
        return;
    }
    // Blows may have been queued before the first subscriber came. They have to take effect before
    // this one.
    UpdateCells();
    std::vector<GroundPanel> uncovered;
    Uncover(CellsAround(position, range, range), MakeStrengthFunction(blow), &uncovered);
    if (!uncovered.empty()) TilesUncovered.Raise(*this, {uncovered});
}

void Ground::AddPendingBlow(const Blow& blow) {
    if (waiting.size() == mostWaiting) ApplyPendingBlows();
    waiting.push_back(blow);
}

void Ground::ApplyPendingBlows() const {
    for (const Blow& blow : waiting) {
        if (blow.IsSingle) {
            // Opens the panel directly, because UncoverSingle reads the cells, which would start
            // this function again while the queue is still full. Panels opened during the replay
            // raise no event.
            const auto [position, orientation] = GetPanel(blow.Position);
            OpenPanel(cells[static_cast<size_t>(position.V * USize + position.U)], orientation);
        } else {
            Uncover(CellsAround(blow.Position, blow.Range, blow.Range), MakeStrengthFunction(blow), nullptr);
        }
    }
    waiting.clear();
}

bool Ground::IsClear(Fix32 thickness) const {
    const auto clear = [&](const CellThickness& cell) {
        return std::all_of(cell.begin(), cell.end(), [&](Fix32 panel) { return panel <= thickness; });
    };
    if (cells.empty()) return true;
    // Checks the last cell first. If it is still covered, as in most cases, the other cells needn't be computed.
    CellThickness last = cells.back();
    // The queued blows are tried on a copy of the last cell, so the queue and the cells stay as
    // they are. The steps must match those of ApplyPendingBlows, or the two results could differ.
    const GroundPosition lastPosition{USize - 1, VSize - 1};
    for (const Blow& blow : waiting) {
        if (blow.IsSingle) {
            const auto [position, orientation] = GetPanel(blow.Position);
            if (position == lastPosition) OpenPanel(last, orientation);
            continue;
        }
        const Area area = CellsAround(blow.Position, blow.Range, blow.Range);
        if (area.FirstU < USize && area.EndU == USize && area.FirstV < VSize && area.EndV == VSize)
            Wear(last, lastPosition, MakeStrengthFunction(blow), nullptr);
    }
    // Cells() applies the queue, but is only reached if the last cell is clear.
    return clear(last) && std::all_of(Cells().begin(), Cells().end(), clear);
}

void Ground::UncoverSquare(GamePosition position, Fix32 width, Fix32 height, Fix32 intensity) {
    if (SkipFog) return;
    UpdateCells();
    const Fix32 perWidth = Fix32::One() / width;
    const Fix32 perHeight = Fix32::One() / height;
    // Measures distances in units of width and height, so the effect fades along an ellipse, not a
    // rectangle. With a width of 4, a panel 2 to the side is at 0.5 and loses half the intensity.
    const auto scaled = [=](GamePosition p) { return GamePosition{perWidth * p.I, perHeight * p.J}; };
    const GamePosition center = scaled(position);
    std::vector<GroundPanel> uncovered;
    Uncover(
        CellsAround(position, width, height),
        [=](GamePosition middle) { return (Fix32::One() - scaled(middle).DistanceTo(center)) * intensity; },
        TilesUncovered ? &uncovered : nullptr);
    if (!uncovered.empty()) TilesUncovered.Raise(*this, {uncovered});
}

std::vector<GroundPanel> Ground::FindInConeOrdered(const Triangle& gamePosCone, GamePosition origin) const {
    using enum GroundPanelOrientation;
    std::vector<std::pair<Fix64, GroundPanel>> found;
    for (int u = 0; u < USize; ++u) {
        for (int v = 0; v < VSize; ++v) {
            for (const GroundPanelOrientation orientation : {Up, Down, Left, Right}) {
                const GroundPanel panel = {{u, v}, orientation};
                if (GetPanelThickness(panel) <= Fix32::Zero()) continue;
                const GamePosition middle = GetPanelCenter(panel);
                if (!Collision::PointInTriangle(middle, gamePosCone)) continue;
                found.emplace_back(origin.DistanceToSquared(middle), panel);
            }
        }
    }
    // Squared distances sort like the real ones and need no roots. The stable sort keeps panels at
    // equal distances in scanning order, so the result is always the same.
    std::stable_sort(found.begin(), found.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<GroundPanel> panels;
    panels.reserve(found.size());
    for (const auto& [distance, panel] : found) panels.push_back(panel);
    return panels;
}

}  // namespace Gushmere
