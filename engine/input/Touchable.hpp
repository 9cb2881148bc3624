#pragma once
#include "base/Event.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

class Touchable;

struct PointerEvent {
    int Touch = MouseTouch;
    PixelPoint Position{}, Change{};  // Change is the movement since the last frame
    PixelPoint PressedAt{};
    int TapCount = 1;
    Vec2 Wheel{};
    float Zoom = 1;  // during a pinch: distance of the two touches, relative to the last frame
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
    PointerSignal Entered, Left;      // the pointer has moved onto it, or away from it
    PointerSignal Pressed, Released;  // Released is raised wherever the finger is lifted
    PointerSignal Clicked;            // it was pressed and released; raised before Released
    PointerSignal DragBegan, Dragged, DragEnded;
    PointerSignal Wheeled;
    PointerSignal Pinched;     // by two fingers, or Ctrl and the mouse wheel; Position is the middle between them
    PointerSignal Deselected;  // the player has pressed something else after this

    enum class Form { Rectangle, Circle };
    friend EnumNames NamesOf(Form) { return {"rectangle", "circle"}; }

    GUSHMERE_MEMBERS((Form, Shape, Form::Rectangle),
                     (Vec2, HitSize),                     // 0,0 for the area of the node's Graphic, or its rectangle
                     (Vec2, HitOffset), (float, Radius))  // Radius only for circles

    // Returns true if a touch at this point hits it, in its node's own space.
    virtual bool Contains(Vec2 point) const;
    // Returns true if it accepts touches now. If not, it still blocks touches for everything behind it.
    virtual bool IsInteractable() const { return true; }
    // Returns the part of its rectangle that lets touches through, in its node's own space. Empty if there is none.
    virtual Rect GetHole() const { return {}; }
    // Returns true if keys write into it while it is selected, instead of acting as hotkeys.
    virtual bool TakesKeys() const { return false; }

    // Returns true if the areas of two Touchables overlap, also if they are rotated. A circle counts as a square.
    bool Overlaps(const Touchable& other) const;
    Rect GetHitRect() const;  // in its node's own space
};

}  // namespace Engine
