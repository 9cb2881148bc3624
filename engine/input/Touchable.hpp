#pragma once
#include "base/Event.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

class Touchable;

struct PointerEvent {
    int Touch = MouseTouch;
    PixelPoint Position{}, Change{};  // Change: since the last frame
    PixelPoint PressedAt{};
    int TapCount = 1;
    Vec2 Wheel{};
    float Zoom = 1;  // of a pinch: how much farther apart the fingers are than in the last frame
};

// Something that can be touched, on a canvas or in the world. A Button is one; so is anything that gets this component.
//
//   Listen(GetNode().Require<Touchable>().Clicked, [this] { Load(); });
//
// An event that nobody listens to goes on to the next Touchable above in the tree: so a list scrolls although the
// finger came down on one of its buttons. A press that becomes a drag doesn't click.
class Touchable : public Component {
public:
    using PointerSignal = Base::Event<Touchable, PointerEvent>;
    PointerSignal Entered, Left;      // the pointer came over it, went away
    PointerSignal Pressed, Released;  // Released is raised on what was pressed, wherever the finger is by then
    PointerSignal Clicked;            // pressed and released on the same thing; before Released
    PointerSignal DragBegan, Dragged, DragEnded;
    PointerSignal Wheeled;
    PointerSignal Pinched;     // two fingers, or Ctrl and the wheel; the position is the middle between them
    PointerSignal Deselected;  // something else was pressed after it was

    enum class Form { Rectangle, Circle };
    friend EnumNames NamesOf(Form) { return {"rectangle", "circle"}; }

    GUSHMERE_MEMBERS((Form, Shape, Form::Rectangle),
                     (Vec2, HitSize),                     // 0,0: what the node's Graphic covers, or its rectangle
                     (Vec2, HitOffset), (float, Radius))  // of a circle

    // Whether it is hit at this point of its node's own space.
    virtual bool Contains(Vec2 point) const;
    // Whether it takes touches now; a button that can't be pressed says no and still blocks what lies behind it.
    virtual bool IsInteractable() const { return true; }
    // The part of its rectangle, if any, that leaves touches to what lies behind; in its node's own space.
    virtual Rect GetHole() const { return {}; }
    // While it is selected, keys write into it and are no hotkeys.
    virtual bool TakesKeys() const { return false; }

    // Whether the rectangles of two things overlap, however they are turned; a circle counts as its square.
    bool Overlaps(const Touchable& other) const;
    Rect GetHitRect() const;  // in its node's own space
};

}  // namespace Engine
