#pragma once
#include <optional>

#include "engine/input/Touchable.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

// Shows a part of longer content, which the player scrolls by dragging, flinging or the mouse wheel. The content's node
// must be below this node in the tree, and this node should clip what is below it.
class ScrollArea : public Touchable {
public:
    GUSHMERE_DERIVED_MEMBERS(Touchable, (Child<Node>, content),
                             (bool, Sideways),       // scrolls to the right instead of down
                             (Handle<Node>, Thumb),  // the scroll bar's handle; its parent is the track
                             (float, WheelStep, 120))

    // Returns how far the content is scrolled, from 0 at its beginning to GetRange at its end, in canvas units.
    float GetOffset() const { return offset; }
    float GetRange() const;
    void ScrollTo(float target, float seconds = 0);
    bool IsMoving() const { return isDragged || velocity != 0 || goal; }

    void Created() override;
    void LateUpdate() override;

    // Another component can pass its touches to these functions to scroll the content.
    void BeginDrag();
    void Drag(const PointerEvent& event);
    void EndDrag();

protected:
    virtual float GetLength() const;  // length of the content
    virtual void FinishDrag(float) {}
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
