#include <algorithm>

#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

// Shows how far a drill can go with the water in its pipes, if drills need water.
class RigWaterGauge : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, water))

    void Created() override {
        const LevelConfig& rules = GetLevel().Config();
        GetNode().SetActive(rules.DrillWaterConsumption > 0 && rules.WaterGaugeMaxDistance > 0);
    }

    void Update() override {
        const LevelConfig& rules = GetLevel().Config();
        const float use = rules.DrillWaterConsumption.Float(), most = rules.WaterGaugeMaxDistance.Float();
        water->Fill = std::clamp(GetLevel().GetTotalWaterInNetwork().Float() / use / most, 0.f, 1.f);
    }
};
ENGINE_COMPONENT(RigWaterGauge);

}  // namespace Gushmere::Client
