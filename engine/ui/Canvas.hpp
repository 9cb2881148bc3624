#pragma once
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

// Makes its node and all below it an interface: on the screen instead of in the world. It fits itself to the window's
// safe area: its design size always fits, the rest of the window makes it taller, or wider up to the widest aspect,
// centred.
class Canvas : public Component {
public:
    GUSHMERE_MEMBERS((Vec2, DesignSize, {1920, 1080}), (Vec2, WidestAspect, {2560, 1080}),
                     (bool, Fits, true),   // else code sets position, size and scale, all in pixels
                     (bool, WholeWindow),  // also below notches and beside the widest aspect
                     (bool, InWorld))      // hangs in the world like any node, which places and scales it

    void Created() override;
    void LateUpdate() override { Fit(); }

private:
    void Fit();
};

}  // namespace Engine
