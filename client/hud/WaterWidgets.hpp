#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

// Where drills use water: whether they may, and how far it lasts.
namespace Gushmere::Client {

class UseWaterToggle : public GushmereButton {
public:
    void Start() override;
    void Update() override;

protected:
    void OnClick() override;
};

// The water in the pipes, in bands: each pays for WaterGaugeMaxDistance of drilling, and lies in the next colour over
// the one before.
class WaterGauge : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, fillBottom), (Engine::Child<Engine::Image>, fillTop),
                     (Engine::Child<Engine::Label>, tooltipText))

    void Start() override;
    void Update() override;
};

// The valve's wheel turns open and shut with it.
class WaterGaugeValueAnimator : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, turnSpeed, 720))  // degrees a second

    void Start() override;
    void Update() override;

private:
    void ShowValve();
    float currentRotation = 360;
    bool usesWater = true;
};

}  // namespace Gushmere::Client
