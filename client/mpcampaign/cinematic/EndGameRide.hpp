#pragma once
#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Crosses the screen once, from the moment its node is shown, and hides it at the end.
class EndGameRide : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, speed, 100),                 // units a second
                     (float, startX), (float, endX),      // the way may lead to either side
                     (const Engine::Sound*, driveSound),  // all the way
                     (const Engine::Sound*, hornSound), (float, hornX),
                     (const Engine::Sound*, stepSound),  // at each "step" of a clip below
                     (float, audibleX, 1300))            // steps further out aren't heard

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
