#pragma once
#include <functional>
#include <memory>

#include "engine/render/Graphic.hpp"
#include "engine/render/Renderer.hpp"

namespace Gushmere::Client {

// A blurred shadow that is drawn once and then kept as a small picture, for objects that rarely change.
class SoftShadow : public Engine::Graphic {
public:
    Engine::Rect Area;                           // in the node's coordinates
    float PixelsPerUnit = 8;                     // the resolution of the cached picture
    float Softness = 0.5f;                       // the width of the blurred edge, in the node's units
    std::function<void(Engine::Painter&)> Cast;  // draws the object that casts the shadow, in white

    void Created() override;
    void Redraw();
    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override { return Area; }

private:
    std::unique_ptr<Engine::RenderTarget> shadow;
};

}  // namespace Gushmere::Client
