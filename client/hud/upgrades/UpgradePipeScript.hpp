#pragma once
#include "client/level/views/PipeScript.hpp"

namespace Gushmere::Client {

// Offers to widen the pipe that was tapped, which glows meanwhile.
class UpgradePipeScript : public LevelComponent {
public:
    static UpgradePipeScript& Of(Engine::Scene& scene);  // beside the floating button

    // The nearest pipe to this place of the world that can still be upgraded; false if all are farther.
    bool SetFocus(Engine::Vec2 at, float reach);
    void Update() override;

private:
    bool CanUpgrade(const PipeScript& pipe) const;
    Engine::Handle<PipeScript> currentPipe;
};

}  // namespace Gushmere::Client
