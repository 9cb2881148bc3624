#pragma once
#include <vector>

#include "client/level/LevelView.hpp"

// Markers beside the shaft in deep mode.
namespace Gushmere::Client {

// Shows a marker at each checkpoint and, in campaigns, one at the player's greatest depth so far.
class DepthCheckpointDisplay : public LevelComponent {
public:
    void Start() override;
    void LateUpdate() override;

private:
    Engine::Node& AddMark(Fix32 depth);
    std::vector<float> heights;      // the markers' heights in the world
    Engine::Node* record = nullptr;  // marks the player's greatest depth so far; null outside campaigns
};

}  // namespace Gushmere::Client
