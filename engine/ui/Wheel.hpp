#pragma once
#include "engine/ui/List.hpp"

namespace Engine {

// Rows on a wheel: the player turns it, and it stops with one of them in the middle. Fill it as any List; rows added or
// taken away by another Show can be chosen at once.
class Wheel : public List {
public:
    GUSHMERE_DERIVED_MEMBERS(List, (float, EdgeOpacity, 0.35f),  // of the rows at its ends
                             (bool, TurnsByMouseWheel, true))

    using RowSignal = Base::Event<Wheel, int>;
    RowSignal Started;         // the player began to turn it; the row that was chosen
    RowSignal ClosestChanged;  // another row is nearest to the middle now
    RowSignal Targeted;        // let go: it runs on to this row
    RowSignal Snapped;         // and has reached it

    int GetClosest() const { return closest; }
    void JumpTo(int index);  // at once, telling nobody
    void TurnTo(int index);
    bool IsSettling() const { return target >= 0; }  // let go, but not yet there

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
