#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Graphic.hpp"

namespace Gushmere::Client {

// The land's sky in its two halves, the clouds before it, and the grass at the surface.
class LevelBackground : public LevelComponent {
public:
    GUSHMERE_MEMBERS((int, minClouds, 2), (int, maxClouds, 5))
    void Created() override;

private:
    void AddClouds();
};

// Above the painted sky: its uppermost strip, drawn on upwards for windows taller than it.
class SkyAbove : public Engine::Graphic {
public:
    const Engine::Sprite* Sky = nullptr;
    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override;
};

// Drifts over the sky and comes back on the other side.
class Cloud : public LevelComponent {
public:
    float Speed = 1;
    void Update() override;
};

}  // namespace Gushmere::Client
