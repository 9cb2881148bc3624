#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// Marks one piece of the ground: where a digger is, or what a charge will blow.
class PanelHighlight : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Color, FillColor), (Engine::Color, LineColor))

    void ShowAt(GamePosition at);  // the piece that holds it
    void Hide() { GetNode().SetActive(false); }

private:
    GroundPanel shown;
    bool isDrawn = false;
};

// Four arrow heads that point at their middle, breathe and turn: here is where it goes.
class MoleHighlight : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, shrinkSpeed, 5), (float, noticeRotateSpeed, 20),  // degrees a second
                     (float, noticeSizeDeviation, 0.2f), (float, highLightLength, 30), (float, highLightWidth, 12),
                     (Engine::Color, color1), (Engine::Color, color2, Engine::Color::FromHex("#dedede")),
                     (float, targetSize, 15))

    void Created() override;
    void Update() override;

private:
    std::vector<Engine::Node*> pointers;
};

}  // namespace Gushmere::Client
