#pragma once
#include "client/level/LevelView.hpp"
#include "core/level/LevelCommand.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// The circle that a scanner looks at, or will.
class ScannerGhostDrawer : public Engine::MeshGraphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Engine::MeshGraphic, (float, outlineThickness, 1),  // game units
                             (float, segmentError, 0.02f),                       // world units beside the true circle
                             (Engine::Color, centerColor), (Engine::Color, color), (Engine::Color, outlineColor))

    void SetRadius(float gameUnits);
    // Goes within so many seconds, and its node with it.
    void FadeAway(float seconds) { StartRoutine(Fade(seconds)); }

private:
    Engine::Routine Fade(float seconds);
    float radius = -1;
};

// Shows each scanner that is bought for as long as it lives.
class ScannerParticleSubscriber : public LevelComponent {
public:
    void Created() override;
};

// In a replay: the circle that grew under the player's finger before each purchase.
class ScannerReplayHandler : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<ScannerGhostDrawer>, replayedScanner))

    void Created() override;
    void Update() override;

private:
    std::vector<LevelCommand> scannerBuyCommands;
};

}  // namespace Gushmere::Client
