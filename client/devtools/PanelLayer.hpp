#pragma once
#include <memory>

#include "engine/input/Touchable.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/render/Texture.hpp"

namespace Gushmere::Client {

// Shows with the engine's painter what Dear ImGui has drawn.
class PanelPicture : public Engine::Graphic {
public:
    void Created() override;
    void Draw(Engine::Painter& painter) override;
    float GetScale() const;  // pixels a point: more than one on very fine screens

private:
    std::unique_ptr<Engine::Texture> letters;
};

// Takes the touches that fall on a panel.
class PanelTouch : public Engine::Touchable {
public:
    bool IsTyping = false;
    void Created() override;
    bool Contains(Engine::Vec2 point) const override;
    bool TakesKeys() const override { return IsTyping; }
};

}  // namespace Gushmere::Client
