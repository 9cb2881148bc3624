#pragma once
#include "client/level/LevelView.hpp"
#include "engine/audio/Audio.hpp"

namespace Gushmere::Client {

// Fast-forwards the level while the button is held.
class FastForwardButton : public LevelComponent {
public:
    void Update() override;
    void Disabled() override;

private:
    double heldSince = 0;
    Engine::VoiceId voice = 0;
    bool isWaiting = false;  // fast-forwarding is suspended because a rig is overflowing
};

}  // namespace Gushmere::Client
