#pragma once
#include "base/Event.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

class Touchable;

struct PointerEvent {
    int Touch = MouseTouch;
    PixelPoint Position{}, Change{};  // Change: the movement since the last frame
    PixelPoint PressedAt{};
    int TapCount = 1;
    Vec2 Wheel{};
    float Zoom = 1;  // zoom of a pinch since the last frame: 2 if the distance has doubled
};

// Makes a node react to touches, on a canvas or in the world. Buttons and other controls are derived from it.
//
//   Listen(GetNode().Require<Touchable>().Clicked, [this] { Load(); });
//
// An event without subscribers is passed to the next Touchable above in the tree. This is how a list scrolls when the
// finger touches one of its buttons. A press that becomes a drag doesn't click.
class Touchable : public Component {
public:
    using PointerSignal = Base::Event<Touchable, PointerEvent>;
    PointerSignal Entered, Left;      // raised when the pointer moves onto the node, or away from it
    PointerSignal Pressed, Released;  // Released is raised even if the finger has left the node
    PointerSignal Clicked;            // raised before Released, if the touch has begun and ended on this node
    PointerSignal DragBegan, Dragged, DragEnded;
    PointerSignal Wheeled;
    // Raised during a pinch with two fingers, or when the mouse wheel is turned with Ctrl. Position is the middle
    // between the fingers.
    PointerSignal Pinched;
    PointerSignal Deselected;  // raised when the player presses something else

    enum class Form { Rectangle, Circle };
    friend EnumNames NamesOf(Form) { return {"rectangle", "circle"}; }

    GUSHMERE_MEMBERS((Form, Shape, Form::Rectangle),
                     // Size of the touchable area. If it is 0,0, the area of the node's Graphic is used, or the node's
                     // rectangle.
                     (Vec2, HitSize), (Vec2, HitOffset), (float, Radius))  // Radius is used only for circles

    // Returns true if a touch at this point, in the node's own space, hits the Touchable.
    virtual bool Contains(Vec2 point) const;
    // Returns true if the Touchable reacts to touches now. Even if it doesn't, it blocks touches for everything behind
    // it.
    virtual bool IsInteractable() const { return true; }
    // Returns the part of the node's rectangle that lets touches through, in the node's own space. Empty if there is
    // none.
    virtual Rect GetHole() const { return {}; }
    // Returns true if keys type text into this Touchable while it is selected, instead of acting as hotkeys.
    virtual bool TakesKeys() const { return false; }

    // Returns true if the areas of two Touchables overlap, even if they are rotated. A circle counts as a square.
    bool Overlaps(const Touchable& other) const;
    Rect GetHitRect() const;  // the touchable area in the node's own space
};

}  // namespace Engine
