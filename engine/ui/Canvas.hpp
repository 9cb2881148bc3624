#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

// Places its node and all nodes below it on the screen instead of in the world. The canvas fills the window's safe area
// and is scaled so that the design size always fits. If the window has another shape, the canvas becomes taller or, up
// to the widest aspect ratio, wider. It is always centred.
class Canvas : public Component {
public:
    GUSHMERE_MEMBERS((Vec2, DesignSize, {1920, 1080}), (Vec2, WidestAspect, {2560, 1080}),
                     (bool, Fits, true),   // if false, other code sets position, size and scale, in pixels
                     (bool, WholeWindow),  // fills the whole window, ignoring safe area and maximum aspect ratio
                     (bool, InWorld))      // stays in the world, at the position and scale of its node

    void Created() override;
    void LateUpdate() override { Fit(); }

private:
    void Fit();
};

}  // namespace Engine
