#pragma once
#include "client/level/LevelView.hpp"
#include "engine/audio/Audio.hpp"

namespace Gushmere::Client {

// The level runs fast as long as it is held.
class FastForwardButton : public LevelComponent {
public:
    void Update() override;
    void Disabled() override;

private:
    double heldSince = 0;
    Engine::VoiceId voice = 0;
    bool isWaiting = false;  // where a rig runs over
};

}  // namespace Gushmere::Client
