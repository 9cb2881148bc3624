#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// How far a drill gets with the water that stands in the pipes. Only where drills need water.
class RigWaterGauge : public LevelComponent {
public:
#define RIG_WATER_GAUGE_FIELDS(F) F(Engine::Child<Engine::Image>, water, {})
    GUSHMERE_FIELDS(RIG_WATER_GAUGE_FIELDS)
#undef RIG_WATER_GAUGE_FIELDS

    void Update() override;
};

}  // namespace Gushmere::Client
