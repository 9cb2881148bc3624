#include "engine/ui/Wheel.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Wheel);

namespace {

constexpr float TurnSeconds = 0.25f;
constexpr float FlingSeconds = 0.12f;  // a swipe moves the wheel as far as its speed takes it in this time

}  // namespace

void Wheel::Created() {
    WheelStep = 0;  // disables free scrolling, since the mouse wheel turns this widget by whole rows
    List::Created();
    Listen(DragBegan, [this] { Started.Raise(*this, closest); });
    Listen(Wheeled, [this](Touchable&, const PointerEvent& event) {
        if (!TurnsByMouseWheel) return;
        if (!IsSettling()) Started.Raise(*this, closest);
        TurnTo((IsSettling() ? target : closest) + (event.Wheel.Y > 0 ? -1 : 1));
    });
    Listen(Clicked, [this](Touchable&, const PointerEvent& event) {
        const float down = GetNode().GetRect().Max.Y - GetNode().FromPixels(event.Position).Y;
        if (GetStep() <= 0) return;
        const int row = static_cast<int>(std::floor((GetOffset() + down - GetMargin()) / GetStep()));
        if (!IsSettling() && row != closest) Started.Raise(*this, closest);
        TurnTo(row);
    });
}

float Wheel::GetMargin() const { return std::max(0.f, (Along(GetNode().GetRect().Size()) - (GetStep() - Gap)) / 2); }

int Wheel::RowAt(float offset) const {
    const int last = static_cast<int>(GetCount()) - 1;
    return GetStep() > 0 ? std::clamp(static_cast<int>(std::lround(offset / GetStep())), 0, std::max(0, last)) : 0;
}

void Wheel::JumpTo(int index) {
    target = -1;
    ScrollTo(static_cast<float>(index) * GetStep());
    closest = RowAt(GetOffset());
}

void Wheel::TurnTo(int index) {
    target = std::clamp(index, 0, std::max(0, static_cast<int>(GetCount()) - 1));
    ScrollTo(static_cast<float>(target) * GetStep(), TurnSeconds);
    Targeted.Raise(*this, target);
}

void Wheel::FinishDrag(float velocity) { TurnTo(RowAt(GetOffset() + velocity * FlingSeconds)); }

void Wheel::LateUpdate() {
    List::LateUpdate();
    if (const int now = RowAt(GetOffset()); now != closest) {
        closest = now;
        ClosestChanged.Raise(*this, closest);
    }
    if (IsSettling() && !IsMoving()) {
        const int reached = std::exchange(target, -1);
        if (std::abs(GetOffset() - static_cast<float>(reached) * GetStep()) > 0.5f) {
            TurnTo(closest);  // a touch has stopped the wheel between two rows; turns to the nearest
        } else {
            Snapped.Raise(*this, reached);
        }
    }
    const float half = std::max(1.f, Along(GetNode().GetRect().Size()) / 2);
    for (int i = closest - 10; i <= closest + 10; ++i) {
        ListRow* row = i < 0 ? nullptr : GetRow(static_cast<size_t>(i));
        if (!row) continue;
        const float away = std::abs(static_cast<float>(i) * GetStep() - GetOffset()) / half;
        row->GetNode().SetOpacity(Lerp(1, EdgeOpacity, std::min(1.f, away)));
    }
}

}  // namespace Engine
