#pragma once
#include "engine/input/Touchable.hpp"

namespace Engine {

// Keeps touches and hotkeys from all that lies behind its rectangle, but for a hole. Put it on a node of a high order.
// To darken the rest as well, give the node an Image that doesn't block touches, with Effect::Hole.
class TouchMask : public Touchable {
public:
    GUSHMERE_DERIVED_MEMBERS(Touchable, (Rect, Hole))  // in the node's own space; empty: none

    bool Contains(Vec2 point) const override {
        return GetNode().GetRect().Contains(point) && (Hole.IsEmpty() || !Hole.Contains(point));
    }
    Rect GetHole() const override { return Hole; }
    bool IsInteractable() const override { return false; }
};

}  // namespace Engine
