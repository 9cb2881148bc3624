#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// The screen's edges pulse: dark while some rig is about to spill, red once it does.
class SpillageScreenIndicator : public LevelComponent {
public:
#define SPILLAGE_SCREEN_FIELDS(F)                        \
    F(Engine::Child<Engine::MeshGraphic>, gradients, {}) \
    F(float, pulsePeriod, 1.5f)                          \
    F(float, depth, 100) /* how far the gradients reach inside */
    GUSHMERE_FIELDS(SPILLAGE_SCREEN_FIELDS)
#undef SPILLAGE_SCREEN_FIELDS

    void Update() override;

private:
    void DrawGradients();
    Engine::Rect drawn;
    float pulseTime = 0;
};

}  // namespace Gushmere::Client
