#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/render/Painter.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

// Base class of everything visible. Draw can be called several times a frame, so it must not change any state. A frame
// that is equal to the last one isn't sent to the graphics card.
class Graphic : public Component {
public:
    GUSHMERE_MEMBERS((Color, Tint), (bool, BlocksTouch, true))  // on a canvas, nodes behind it can't be touched

    Engine::Effect Effect;  // the shader; set it in each frame for an animation

    virtual void Draw(Painter& painter) = 0;
    // Returns the area that it covers in its node's own space, for hit tests.
    virtual Rect GetBounds() const;
};

}  // namespace Engine
