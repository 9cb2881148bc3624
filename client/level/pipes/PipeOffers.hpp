#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"

namespace Gushmere::Client {

// Base class for the component that offers improvements when the player clicks a pipe. The HUD's layout chooses the
// derived class.
class PipeOffers : public LevelComponent {
public:
    static PipeOffers& Of(Engine::Scene& scene) { return RequireInScene<PipeOffers>(scene, "upgrades"); }

    // Offers an improvement for the pipe nearest to this position in the world. Returns false if all pipes are farther
    // away than `reach`, or none can be improved.
    virtual bool SetFocus(Engine::Vec2 at, float reach) = 0;
    // Explains why there is no offer for the pipe near this position. Returns false if there is no pipe within reach.
    virtual bool ExplainMissingOffer(Engine::Vec2 at, float reach) = 0;
};

}  // namespace Gushmere::Client
