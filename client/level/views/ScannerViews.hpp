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

// Shows a pulse at each new scanner, and its circle until the scanner has finished.
class ScannerParticleSubscriber : public LevelComponent {
public:
    void Created() override;

private:
    Engine::Routine Pulse(Engine::Vec2 place);
};

// In recordings, shows the growing circle that preceded each purchase of a scanner.
class ScannerReplayHandler : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<ScannerGhostDrawer>, replayedScanner))

    void Created() override;
    void Update() override;

private:
    std::vector<LevelCommand> scannerBuyCommands;
};

}  // namespace Gushmere::Client
