#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

// Places its node and all nodes below it on the screen instead of in the world. The canvas fills the window's safe
// area. Its scale is such that the design size always fits; a window of another shape makes it taller, or wider up to
// the widest aspect, and centres it.
class Canvas : public Component {
public:
    GUSHMERE_MEMBERS((Vec2, DesignSize, {1920, 1080}), (Vec2, WidestAspect, {2560, 1080}),
                     (bool, Fits, true),   // off: code sets position, size and scale, in pixels
                     (bool, WholeWindow),  // ignores the safe area and the widest aspect
                     (bool, InWorld))      // stays in the world, with the place and scale of its node

    void Created() override;
    void LateUpdate() override { Fit(); }

private:
    void Fit();
};

}  // namespace Engine
