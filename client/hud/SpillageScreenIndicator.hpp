#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// Pulsing screen edges: dark while a rig is about to overflow, red when it does.
class SpillageScreenIndicator : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::MeshGraphic>, gradients), (float, pulsePeriod, 1.5f),
                     (float, depth, 100))  // the width of the gradients along the screen's edges

    void Update() override;

private:
    void DrawGradients();
    Engine::Rect drawn;
    float pulseTime = 0;
};

}  // namespace Gushmere::Client
