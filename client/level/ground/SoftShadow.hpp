#pragma once
#include <functional>
#include <memory>

#include "engine/render/Graphic.hpp"
#include "engine/render/Renderer.hpp"

namespace Gushmere::Client {

// The blurred shadow of something that seldom changes, drawn once and kept as a small picture.
class SoftShadow : public Engine::Graphic {
public:
    Engine::Rect Area;                           // of the node's space
    float PixelsPerUnit = 8;                     // of the kept picture
    float Softness = 0.5f;                       // units
    std::function<void(Engine::Painter&)> Cast;  // draws the shape, in white

    void Created() override;
    void Redraw();
    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override { return Area; }

private:
    std::unique_ptr<Engine::RenderTarget> shadow;
};

}  // namespace Gushmere::Client
