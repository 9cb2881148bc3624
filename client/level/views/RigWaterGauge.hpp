#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// How far a drill gets with the water that stands in the pipes. Only where drills need water.
class RigWaterGauge : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, water))

    void Created() override;
    void Update() override;
};

}  // namespace Gushmere::Client
