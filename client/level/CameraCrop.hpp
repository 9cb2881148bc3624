#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Keeps the picture of the camera on the same node in a fixed aspect ratio, with bars at the sides or at the top and
// bottom.
class CameraCrop : public Engine::Component {
public:
    // If cropsTall is false, tall windows show more instead.
    GUSHMERE_MEMBERS((Engine::Vec2, targetAspect, {16, 9}), (bool, cropsTall, true))

    void Update() override { UpdateCrop(); }  // the player may resize the window
    void UpdateCrop();
};

}  // namespace Gushmere::Client
