#pragma once
#include "client/level/LevelView.hpp"
#include "core/level/LevelCommand.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// The circle that a scanner looks at, or will.
class ScannerGhostDrawer : public Engine::MeshGraphic {
public:
#define SCANNER_GHOST_DRAWER_FIELDS(F)                                     \
    F(float, outlineThickness, 1) /* game units */                         \
    F(float, segmentError, 0.02f) /* world units beside the true circle */ \
    F(Engine::Color, centerColor, {})                                      \
    F(Engine::Color, color, {})                                            \
    F(Engine::Color, outlineColor, {})
    GUSHMERE_DERIVED_FIELDS(Engine::MeshGraphic, SCANNER_GHOST_DRAWER_FIELDS)
#undef SCANNER_GHOST_DRAWER_FIELDS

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
#define SCANNER_REPLAY_HANDLER_FIELDS(F) F(Engine::Child<ScannerGhostDrawer>, replayedScanner, {})
    GUSHMERE_FIELDS(SCANNER_REPLAY_HANDLER_FIELDS)
#undef SCANNER_REPLAY_HANDLER_FIELDS

    void Created() override;
    void Update() override;

private:
    std::vector<LevelCommand> scannerBuyCommands;
};

}  // namespace Gushmere::Client
