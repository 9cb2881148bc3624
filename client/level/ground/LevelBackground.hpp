#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// The land's sky in its two halves, the clouds before it, and the grass at the surface.
class LevelBackground : public LevelComponent {
public:
#define LEVEL_BACKGROUND_FIELDS(F) \
    F(int, minClouds, 2)           \
    F(int, maxClouds, 5)
    GUSHMERE_FIELDS(LEVEL_BACKGROUND_FIELDS)
#undef LEVEL_BACKGROUND_FIELDS
    void Created() override;

private:
    void AddClouds();
};

// Drifts over the sky and comes back on the other side.
class Cloud : public LevelComponent {
public:
    float Speed = 1;
    void Update() override;
};

}  // namespace Gushmere::Client
