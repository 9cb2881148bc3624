#include "client/level/views/RigWaterGauge.hpp"

#include <algorithm>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(RigWaterGauge);

void RigWaterGauge::Update() {
    const LevelConfig& rules = GetLevel().Config();
    const float use = rules.DrillWaterConsumption.Float(), most = rules.WaterGaugeMaxDistance.Float();
    if (use <= 0 || most <= 0) return GetNode().SetActive(false);
    water->Fill = std::clamp(GetLevel().GetTotalWaterInNetwork().Float() / use / most, 0.f, 1.f);
}

}  // namespace Gushmere::Client
