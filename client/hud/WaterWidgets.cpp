#include "client/hud/WaterWidgets.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "client/foundation/texts/Localization.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(UseWaterToggle);
ENGINE_COMPONENT(WaterGauge);
ENGINE_COMPONENT(WaterGaugeValueAnimator);

// Only shows this switch in deep mode. In ordinary levels, each joint has its own water valve.
void UseWaterToggle::Start() { GetNode().SetActive(GetLevel().IsDeepMode()); }

void UseWaterToggle::Update() {
    GushmereButton::Update();
    GetButton().Interactable = !GetLevel().IsReplay;
    GetNode().Find("selected")->SetActive(GetLevel().DeepModeUsingWater());
}

void UseWaterToggle::OnClick() {
    const bool wasUsed = GetLevel().DeepModeUsingWater();
    GetLevel().SetUsingDeepModeWater(!wasUsed);
    const bool isRefused = GetLevel().DeepModeUsingWater() == wasUsed;
    PlaySound(isRefused ? "level/cannot_pay" : wasUsed ? "level/elbow_close" : "level/elbow_open");
}

void WaterGauge::Start() { GetNode().SetActive(GetLevel().Config().DrillWaterConsumption > Fix32::Zero()); }

void WaterGauge::Update() {
    constexpr std::array Bands{Color{0.2f, 0.13f, 0.1f, 0.2f}, Color{0.37f, 0.69f, 0.79f, 1},
                               Color{0.2f, 0.5f, 0.75f, 1}, Color{0.17f, 0.33f, 0.62f, 1}};
    const LevelConfig& rules = GetLevel().Config();
    const float band = rules.DrillWaterConsumption.Float() * rules.WaterGaugeMaxDistance.Float();
    const float bands = band > 0 ? GetLevel().GetTotalWaterInNetwork().Float() / band : 0;
    const auto top = static_cast<size_t>(std::max(1.f, std::ceil(bands)));
    const bool isFull = top >= Bands.size();
    fillTop->Fill = isFull ? 1 : bands - std::floor(bands);
    fillTop->Tint = isFull ? Bands.back() : Bands[top];
    fillBottom->Tint = Bands[(isFull ? Bands.size() - 1 : top) - 1];
    tooltipText->Text =
        Localization::GetString(GetLevel().DeepModeUsingWater() ? "valve_open_tooltip" : "valve_closed_tooltip");
}

void WaterGaugeValueAnimator::Start() {
    usesWater = GetLevel().DeepModeUsingWater();
    currentRotation = usesWater ? 360 : 0;
    ShowValve();
}

void WaterGaugeValueAnimator::ShowValve() {
    GetNode().Require<Image>().Picture =
        GetApp().Resources.GetSprite(usesWater ? "elbow/valve_open" : "elbow/valve_closed");
}

void WaterGaugeValueAnimator::Update() {
    const float turn = turnSpeed * GetClock().Delta;
    currentRotation = std::clamp(currentRotation + (GetLevel().DeepModeUsingWater() ? turn : -turn), 0.f, 360.f);
    GetNode().SetAngle(currentRotation);
    if (std::exchange(usesWater, GetLevel().DeepModeUsingWater()) == usesWater) return;
    ShowValve();
    PlaySound(usesWater ? "level/valve_open" : "level/valve_close");
}

}  // namespace Gushmere::Client
