#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Keeps the aspect ratio of its node's camera fixed, with bars at the sides or at the top and bottom.
class CameraCrop : public Engine::Component {
public:
    // cropsTall: whether tall windows get bars. If false, they show more of the scene.
    GUSHMERE_MEMBERS((Engine::Vec2, targetAspect, {16, 9}), (bool, cropsTall, true))

    void Update() override { UpdateCrop(); }  // repeated in each frame, because the window may be resized
    void UpdateCrop();
};

}  // namespace Gushmere::Client
