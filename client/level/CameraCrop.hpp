#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Beside a camera: keeps its picture in one shape, with bars where the window is wider or taller.
class CameraCrop : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Vec2, targetAspect, {16, 9}), (bool, cropsTall, true))  // else those show more

    void Update() override { UpdateCrop(); }  // players change the window's size
    void UpdateCrop();
};

}  // namespace Gushmere::Client
