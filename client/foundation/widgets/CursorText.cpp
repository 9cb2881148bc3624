#include <algorithm>
#include <cmath>

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Lets its node follow the pointer, without leaving the parent's rectangle. The node must be anchored at the middle.
class CursorText : public Component {
public:
    // The way from the pointer to the node's nearest corner.
    GUSHMERE_MEMBERS((Vec2, CursorTextOffset, {50, 50}))

    void LateUpdate() override {
        const Node& page = *GetNode().GetParent();
        const Vec2 half = GetNode().GetSize() / 2, pointer = page.FromPixels(GetApp().Input.GetPointer());
        const Vec2 way = CursorTextOffset +
                         Vec2{std::copysign(half.X, CursorTextOffset.X), std::copysign(half.Y, CursorTextOffset.Y)};
        const Vec2 room = Vec2{page.GetRect().Width(), page.GetRect().Height()} / 2 - half;
        const Vec2 at = pointer + way - page.GetRect().Centre();
        GetNode().SetPosition({std::clamp(at.X, -room.X, std::max(-room.X, room.X)),
                               std::clamp(at.Y, -room.Y, std::max(-room.Y, room.Y))});
    }
};
ENGINE_COMPONENT(CursorText);

}  // namespace Gushmere::Client
