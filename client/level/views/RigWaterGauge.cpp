#include "client/level/views/RigWaterGauge.hpp"

#include <algorithm>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(RigWaterGauge);

void RigWaterGauge::Created() {
    const LevelConfig& rules = GetLevel().Config();
    GetNode().SetActive(rules.DrillWaterConsumption > 0 && rules.WaterGaugeMaxDistance > 0);
}

void RigWaterGauge::Update() {
    const LevelConfig& rules = GetLevel().Config();
    const float use = rules.DrillWaterConsumption.Float(), most = rules.WaterGaugeMaxDistance.Float();
    water->Fill = std::clamp(GetLevel().GetTotalWaterInNetwork().Float() / use / most, 0.f, 1.f);
}

}  // namespace Gushmere::Client
