#pragma once
#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Moves its node across the screen once when it is shown, and then hides it.
class EndGameRide : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, speed, 100),             // units per second
                     (float, startX), (float, endX),  // the positions between which the node moves, in either direction
                     (const Engine::Sound*, driveSound),  // played during the whole ride
                     (const Engine::Sound*, hornSound), (float, hornX),
                     (const Engine::Sound*, stepSound),  // played at each "step" event of an animation in a child node
                     (float, audibleX, 1300))  // footsteps are only audible up to this distance from the centre

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

private:
    bool HasPassed(float x) const;
    bool playedHorn = false;
    Engine::VoiceId sound = 0;
};

}  // namespace Gushmere::Client
