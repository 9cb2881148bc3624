#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/render/Painter.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

// Base class of everything visible. Draw mustn't change any state, since it can be called several times in a frame. If
// a frame is equal to the last one, it isn't sent to the graphics card.
class Graphic : public Component {
public:
    // BlocksTouch: whether nodes behind it on a canvas get no touches.
    GUSHMERE_MEMBERS((Color, Tint), (bool, BlocksTouch, true))

    Engine::Effect Effect;  // the shader; set it in each frame for an animation

    virtual void Draw(Painter& painter) = 0;
    // Returns the area that the graphic covers in its node's own space, for hit tests.
    virtual Rect GetBounds() const;
};

}  // namespace Engine
