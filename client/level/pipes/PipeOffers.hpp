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
    virtual void ExplainNone(Engine::Vec2 at, float reach) = 0;  // then: why there is nothing to buy
};

}  // namespace Gushmere::Client
