#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Shows how far a drill can go with the water in its pipes, if drills need water.
class RigWaterGauge : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, water))

    void Created() override;
    void Update() override;
};

}  // namespace Gushmere::Client
