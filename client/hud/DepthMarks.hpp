#pragma once
#include <vector>

#include "client/level/LevelView.hpp"

// Markers beside the shaft in deep mode.
namespace Gushmere::Client {

// Shows a marker at each checkpoint and, in campaigns, one at the depth that the player reached last time.
class DepthCheckpointDisplay : public LevelComponent {
public:
    void Start() override;
    void LateUpdate() override;

private:
    Engine::Node& AddMark(Fix32 depth);
    std::vector<float> heights;      // the markers' heights in the world
    Engine::Node* record = nullptr;  // marks the player's greatest depth so far; null outside campaigns
};

// A hint that disappears when the player has scrolled down.
class DeepModeScrollHint : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, fadeOutDelay, 1), (float, fadeOutDuration, 2.5f))

    void Start() override;
    void Update() override;

private:
    float startY = 0, time = -1;
};

}  // namespace Gushmere::Client
