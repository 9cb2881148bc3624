#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"

namespace Gushmere::Client {

// Has something to offer for a pipe that the player taps. The HUD's layout names who.
class PipeOffers : public LevelComponent {
public:
    static PipeOffers& Of(Engine::Scene& scene) { return RequireInScene<PipeOffers>(scene, "upgrades"); }

    // For the nearest pipe to this place of the world; false if all are farther than this, or widest already.
    virtual bool SetFocus(Engine::Vec2 at, float reach) = 0;
    virtual bool ExplainNone(Engine::Vec2 at, float reach) = 0;  // then: why it can't be; false if none is there
};

}  // namespace Gushmere::Client
