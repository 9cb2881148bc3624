#pragma once
#include <optional>

#include "engine/input/Touchable.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

// Shows a part of a longer content, which the player drags, flings or wheels. The node of the content must lie below
// this one, which ought to clip.
class ScrollArea : public Touchable {
public:
    GUSHMERE_DERIVED_MEMBERS(Touchable, (Child<Node>, content),
                             (bool, Sideways),       // scrolls to the right instead of down
                             (Handle<Node>, Thumb),  // shows the place and can be dragged; its parent is the track
                             (float, WheelStep, 120))

    // How far the content has moved, in units: 0 is its beginning, GetRange its end.
    float GetOffset() const { return offset; }
    float GetRange() const;
    void ScrollTo(float target, float seconds = 0);
    Base::Event<ScrollArea, float> Scrolled;
    bool IsMoving() const { return isDragged || velocity != 0 || goal; }
    float GetVelocity() const { return velocity; }  // units a second

    void Created() override;
    void LateUpdate() override;

    // For who forwards touches of its own.
    void BeginDrag();
    void Drag(const PointerEvent& event);
    void EndDrag();

protected:
    virtual float GetLength() const;  // of the content
    virtual void DragEndedAt(float) {}
    float Along(Vec2 size) const { return Sideways ? size.X : size.Y; }
    void MoveTo(float next);
    void StopMoving();

private:
    float ToUnits(const PointerEvent& event) const;
    void PlaceThumb();
    void DragThumb(const PointerEvent& event);

    struct Goal {
        float From, To, Seconds, Passed;
    };
    std::optional<Goal> goal;
    float offset = 0, velocity = 0, moved = 0, recent = 0;
    bool isDragged = false;
};

}  // namespace Engine
