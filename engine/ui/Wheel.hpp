#pragma once
#include "engine/ui/List.hpp"

namespace Engine {

// A list that always stops with one row in the middle, which is the chosen one. It is filled like any List. Rows that
// another call of Show adds or removes are taken into account at once.
class Wheel : public List {
public:
    GUSHMERE_DERIVED_MEMBERS(List, (float, EdgeOpacity, 0.35f),  // opacity of the outermost rows
                             (bool, TurnsByMouseWheel, true))

    using RowSignal = Base::Event<Wheel, int>;
    RowSignal Started;         // the player has begun to turn it; with the row chosen so far
    RowSignal ClosestChanged;  // another row is now closest to the middle
    RowSignal Targeted;        // the player has let go, and the wheel runs on to this row
    RowSignal Snapped;         // the wheel has stopped at this row

    int GetClosest() const { return closest; }
    void JumpTo(int index);  // at once and without events
    void TurnTo(int index);
    bool IsSettling() const { return target >= 0; }  // true between Targeted and Snapped

    void Created() override;
    void LateUpdate() override;

protected:
    float GetMargin() const override;
    void DragEndedAt(float velocity) override;

private:
    int RowAt(float offset) const;
    int closest = 0, target = -1;
};

}  // namespace Engine
