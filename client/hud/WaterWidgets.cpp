#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/hud/GushmereButton.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

// Widgets for levels in which drills use water: a switch, and a gauge for the remaining amount.
namespace Gushmere::Client {

using namespace Engine;

class UseWaterToggle : public GushmereButton {
public:
    // Only shows this switch in deep mode. In ordinary levels, each joint has its own water valve.
    void Start() override { GetNode().SetActive(GetLevel().IsDeepMode()); }

    void Update() override {
        GushmereButton::Update();
        GetButton().Interactable = !GetLevel().IsReplay;
        GetNode().Find("selected")->SetActive(GetLevel().DeepModeUsingWater());
    }

protected:
    void OnClick() override {
        const bool wasUsed = GetLevel().DeepModeUsingWater();
        GetLevel().SetUsingDeepModeWater(!wasUsed);
        const bool isRefused = GetLevel().DeepModeUsingWater() == wasUsed;
        PlaySound(isRefused ? "level/cannot_pay" : wasUsed ? "level/elbow_close" : "level/elbow_open");
    }
};
ENGINE_COMPONENT(UseWaterToggle);

// Shows the water in the pipes as overlapping bands. Each band stands for WaterGaugeMaxDistance of drilling and has its
// own colour.
class WaterGauge : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Child<Image>, fillBottom), (Child<Image>, fillTop), (Child<Label>, tooltipText))

    void Start() override {
        GetNode().SetActive(GetLevel().Config().DrillWaterConsumption > Fix32::Zero());
        tooltipText->GetNode().SetActive(GetLevel().IsDeepMode());  // elsewhere, drills always use the water in pipes
    }

    void Update() override {
        GetNode().SetOpacity(IsUnderSpeech(GetNode()) ? 0.f : 1.f);  // a half-covered label can't be read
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
};
ENGINE_COMPONENT(WaterGauge);

// Turns the picture of a valve when the use of water is switched on or off in deep mode.
class WaterGaugeValueAnimator : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, turnSpeed, 720))  // in degrees per second

    void Start() override {
        usesWater = GetLevel().DeepModeUsingWater();
        currentRotation = usesWater ? 360 : 0;
        ShowValve();
    }

    void Update() override {
        const float turn = turnSpeed * GetClock().Delta;
        currentRotation = std::clamp(currentRotation + (GetLevel().DeepModeUsingWater() ? turn : -turn), 0.f, 360.f);
        GetNode().SetAngle(currentRotation);
        if (std::exchange(usesWater, GetLevel().DeepModeUsingWater()) == usesWater) return;
        ShowValve();
        PlaySound(usesWater ? "level/valve_open" : "level/valve_close");
    }

private:
    void ShowValve() { GetNode().Require<Image>().ShowSprite(usesWater ? "elbow/valve_open" : "elbow/valve_closed"); }

    float currentRotation = 360;
    bool usesWater = true;
};
ENGINE_COMPONENT(WaterGaugeValueAnimator);

}  // namespace Gushmere::Client
