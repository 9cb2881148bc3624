#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/render/Painter.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

// Base of what can be seen. Draw is called each frame that it may be in a picture; draw what the fields say and change
// nothing. A settled picture costs the card nothing: frames equal to the last one aren't drawn.
class Graphic : public Component {
public:
    GUSHMERE_MEMBERS((Color, Tint), (bool, BlocksTouch, true))  // on a canvas, what lies behind it isn't touched

    Engine::Effect Effect;  // changes how it is coloured; set anew to move

    virtual void Draw(Painter& painter) = 0;
    // What it covers, in its node's own space; hit tests use it.
    virtual Rect GetBounds() const;
};

}  // namespace Engine
