#pragma once
#include <memory>

#include "engine/input/Touchable.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/render/Texture.hpp"

namespace Gushmere::Client {

// Draws the output of Dear ImGui with the engine.
class PanelPicture : public Engine::Graphic {
public:
    void Created() override;
    void Draw(Engine::Painter& painter) override;
    float GetScale() const;  // pixels per point; above 1 on high-resolution screens

private:
    std::unique_ptr<Engine::Texture> letters;
};

// Receives the touches on developer panels, so that they don't reach the game.
class PanelTouch : public Engine::Touchable {
public:
    bool IsTyping = false;
    void Created() override;
    bool Contains(Engine::Vec2 point) const override;
    bool TakesKeys() const override { return IsTyping; }
};

}  // namespace Gushmere::Client
