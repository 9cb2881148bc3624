#pragma once
#include "client/level/pipes/PipeOffers.hpp"
#include "client/level/views/PipeScript.hpp"

namespace Gushmere::Client {

// Offers to widen the pipe that was clicked, and makes this pipe glow.
class UpgradePipeScript : public PipeOffers {
public:
    bool SetFocus(Engine::Vec2 at, float reach) override;
    bool ExplainMissingOffer(Engine::Vec2 at, float reach) override;
    void Update() override;

private:
    bool IsBusy() const;
    bool CanUpgrade(const PipeScript& pipe) const;
    Engine::Handle<PipeScript> currentPipe;
};

}  // namespace Gushmere::Client
