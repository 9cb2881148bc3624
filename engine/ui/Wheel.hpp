#pragma once
#include "engine/ui/List.hpp"

namespace Engine {

// A list that always stops with one row in the middle, which is the chosen one. Fill it like any List. If Show is
// called again with more or fewer rows, the wheel adapts immediately.
class Wheel : public List {
public:
    GUSHMERE_DERIVED_MEMBERS(List, (float, EdgeOpacity, 0.35f),  // opacity of the outermost rows
                             (bool, TurnsByMouseWheel, true))

    using RowSignal = Base::Event<Wheel, int>;
    RowSignal Started;         // raised when the player starts to turn the wheel; passes the chosen row
    RowSignal ClosestChanged;  // raised when another row is closest to the middle
    RowSignal Targeted;        // raised when the player has let go; passes the row at which the wheel will stop
    RowSignal Snapped;         // raised when the wheel has stopped; passes the row in the middle

    int GetClosest() const { return closest; }
    void JumpTo(int index);  // shows the row immediately and without events
    void TurnTo(int index);
    bool IsSettling() const { return target >= 0; }  // true between the events Targeted and Snapped

    void Created() override;
    void LateUpdate() override;

protected:
    float GetMargin() const override;
    void FinishDrag(float velocity) override;

private:
    int RowAt(float offset) const;
    int closest = 0, target = -1;
};

}  // namespace Engine
