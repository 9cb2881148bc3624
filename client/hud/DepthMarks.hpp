#pragma once
#include <vector>

#include "client/level/LevelView.hpp"

// What lies over the shaft of deep mode.
namespace Gushmere::Client {

// Marks beside the shaft, one at each checkpoint, and in a campaign one where the player came to last time.
class DepthCheckpointDisplay : public LevelComponent {
public:
    void Start() override;
    void LateUpdate() override;

private:
    Engine::Node& AddMark(Fix32 depth);
    std::vector<float> heights;      // of the marks, in the world
    Engine::Node* record = nullptr;  // the last of them; none outside campaigns
};

// Fades once the player has scrolled down.
class DeepModeScrollHint : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, fadeOutDelay, 1), (float, fadeOutDuration, 2.5f))

    void Start() override;
    void Update() override;

private:
    float startY = 0, time = -1;
};

}  // namespace Gushmere::Client
