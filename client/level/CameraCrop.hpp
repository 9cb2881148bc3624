#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Beside a camera: keeps its picture in one shape, with bars where the window is wider or taller.
class CameraCrop : public Engine::Component {
public:
#define CAMERA_CROP_FIELDS(F) F(Engine::Vec2, targetAspect, {16, 9})
    GUSHMERE_FIELDS(CAMERA_CROP_FIELDS)
#undef CAMERA_CROP_FIELDS

    void Start() override { UpdateCrop(); }
    void UpdateCrop();
};

}  // namespace Gushmere::Client
