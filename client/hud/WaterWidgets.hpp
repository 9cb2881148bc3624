#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

// Widgets for levels in which drills use water: a switch, and a gauge for the remaining amount.
namespace Gushmere::Client {

class UseWaterToggle : public GushmereButton {
public:
    void Start() override;
    void Update() override;

protected:
    void OnClick() override;
};

// Shows the water in the pipes as overlapping bands. Each band stands for WaterGaugeMaxDistance of drilling and has its
// own colour.
class WaterGauge : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, fillBottom), (Engine::Child<Engine::Image>, fillTop),
                     (Engine::Child<Engine::Label>, tooltipText))

    void Start() override;
    void Update() override;
};

// Turns the picture of a valve when the use of water is switched on or off in deep mode.
class WaterGaugeValueAnimator : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, turnSpeed, 720))  // in degrees per second

    void Start() override;
    void Update() override;

private:
    void ShowValve();
    float currentRotation = 360;
    bool usesWater = true;
};

}  // namespace Gushmere::Client
