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

}  // namespace Gushmere::Client
