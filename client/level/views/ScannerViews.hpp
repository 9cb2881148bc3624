#pragma once
#include "client/level/LevelView.hpp"
#include "core/level/LevelCommand.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// Draws the circle of a scanner, or of its preview.
class ScannerGhostDrawer : public Engine::MeshGraphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Engine::MeshGraphic, (float, outlineThickness, 1),  // in game units
                             (float, segmentError, 0.02f),  // the maximum deviation from a true circle, in world units
                             (Engine::Color, centerColor, Engine::Color::FromHex("#00ee1e40")),
                             (Engine::Color, color, Engine::Color::FromHex("#00ee1e40")),
                             (Engine::Color, outlineColor, Engine::Color::FromHex("#009813")))

    void SetRadius(float gameUnits);
    // Fades out within the given number of seconds, then removes its node.
    void FadeAway(float seconds) { StartRoutine(Fade(seconds)); }

private:
    Engine::Routine Fade(float seconds);
    float radius = -1;
};

}  // namespace Gushmere::Client
