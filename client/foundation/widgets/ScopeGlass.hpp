#pragma once
#include <memory>

#include "engine/render/Camera.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// A round window that shows another part of the scene. Its diameter is the width of its node.
class ScopeGlass : public Engine::MeshGraphic {
public:
    void Show(Engine::Vec2 place, float halfHeight);

    void Created() override;
    void Enabled() override { camera->GetNode().SetActive(true); }
    void Disabled() override {
        if (camera) camera->GetNode().SetActive(false);
    }

private:
    std::unique_ptr<Engine::RenderTarget> picture;
    Engine::Handle<Engine::Camera> camera;
};

}  // namespace Gushmere::Client
