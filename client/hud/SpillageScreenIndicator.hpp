#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// The screen's edges pulse: dark while some rig is about to spill, red once it does.
class SpillageScreenIndicator : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::MeshGraphic>, gradients), (float, pulsePeriod, 1.5f),
                     (float, depth, 100))  // how far the gradients reach inside

    void Update() override;

private:
    void DrawGradients();
    Engine::Rect drawn;
    float pulseTime = 0;
};

}  // namespace Gushmere::Client
