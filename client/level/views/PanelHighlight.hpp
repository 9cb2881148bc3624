#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// Highlights one triangle of the ground: where a mole starts to dig, or where dynamite will explode.
class PanelHighlight : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Color, FillColor), (Engine::Color, LineColor))

    void ShowAt(GamePosition at);  // highlights the panel at this position
    void Hide() { GetNode().SetActive(false); }

private:
    GroundPanel shown;
    Engine::Color shownColor{0, 0, 0, 0};
};

// Four arrow heads that point at a target, pulsating and rotating.
class MoleHighlight : public Engine::Component {
public:
    // noticeRotateSpeed: in degrees per second
    GUSHMERE_MEMBERS((float, shrinkSpeed, 5), (float, noticeRotateSpeed, 20), (float, noticeSizeDeviation, 0.2f),
                     (float, highLightLength, 30), (float, highLightWidth, 12), (Engine::Color, color1),
                     (Engine::Color, color2, Engine::Color::FromHex("#dedede")), (float, targetSize, 15))

    void Created() override;
    void Update() override;

private:
    std::vector<Engine::Node*> pointers;
};

}  // namespace Gushmere::Client
