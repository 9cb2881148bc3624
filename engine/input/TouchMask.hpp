#pragma once
#include "engine/input/Touchable.hpp"

namespace Engine {

// Blocks touches and hotkeys for everything behind its rectangle, except inside a hole. Its node needs a high order. To
// darken the blocked area as well, add an Image that doesn't block touches, with Effect::Hole.
class TouchMask : public Touchable {
public:
    // Hole: the area that remains touchable, in the node's own space; may be empty.
    GUSHMERE_DERIVED_MEMBERS(Touchable, (Rect, Hole))

    bool Contains(Vec2 point) const override {
        return GetNode().GetRect().Contains(point) && (Hole.IsEmpty() || !Hole.Contains(point));
    }
    Rect GetHole() const override { return Hole; }
    bool IsInteractable() const override { return false; }
};

}  // namespace Engine
