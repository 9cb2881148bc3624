#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Graphic.hpp"

namespace Gushmere::Client {

// Draws the sky, the clouds and the grass at the surface.
class LevelBackground : public LevelComponent {
public:
    GUSHMERE_MEMBERS((int, minClouds, 2), (int, maxClouds, 5))
    void Created() override;

private:
    void AddClouds();
};

// Continues the painted sky upward in tall windows, by extending its topmost strip.
class SkyAbove : public Engine::Graphic {
public:
    const Engine::Sprite* Sky = nullptr;
    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override;
};

// A cloud that moves across the sky and reappears on the other side.
class Cloud : public LevelComponent {
public:
    float Speed = 1;
    void Update() override;
};

}  // namespace Gushmere::Client
