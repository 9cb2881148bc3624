#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// Marks one piece of the ground: where a digger is, or what a charge will blow.
class PanelHighlight : public LevelComponent {
public:
#define PANEL_HIGHLIGHT_FIELDS(F)   \
    F(Engine::Color, FillColor, {}) \
    F(Engine::Color, LineColor, {})
    GUSHMERE_FIELDS(PANEL_HIGHLIGHT_FIELDS)
#undef PANEL_HIGHLIGHT_FIELDS

    void ShowAt(GamePosition at);  // the piece that holds it
    void Hide() { GetNode().SetActive(false); }

private:
    GroundPanel shown;
    bool isDrawn = false;
};

// Four arrow heads that point at their middle, breathe and turn: here is where it goes.
class MoleHighlight : public Engine::Component {
public:
#define MOLE_HIGHLIGHT_FIELDS(F)                                \
    F(float, shrinkSpeed, 5)                                    \
    F(float, noticeRotateSpeed, 20) /* degrees a second */      \
    F(float, noticeSizeDeviation, 0.2f)                         \
    F(float, highLightLength, 30)                               \
    F(float, highLightWidth, 12)                                \
    F(Engine::Color, color1, {})                                \
    F(Engine::Color, color2, Engine::Color::FromHex("#dedede")) \
    F(float, targetSize, 15)
    GUSHMERE_FIELDS(MOLE_HIGHLIGHT_FIELDS)
#undef MOLE_HIGHLIGHT_FIELDS

    void Created() override;
    void Update() override;

private:
    std::vector<Engine::Node*> pointers;
};

}  // namespace Gushmere::Client
