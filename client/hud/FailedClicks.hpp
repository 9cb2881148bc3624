#pragma once
#include "client/level/LevelView.hpp"
#include "engine/input/Touchable.hpp"

namespace Gushmere::Client {

// Says why a press does nothing: on a button that has reached its limit, or on a building for which nothing is left to
// buy. A rig without a pipe shows how to drag one. A building that has offers takes presses for them.
class FailedClicks : public LevelComponent {
public:
    void Start() override;
    void Update() override;

private:
    bool PressOffer(Engine::Node& building);
    void PressGround(const Engine::PointerEvent& event);
};

}  // namespace Gushmere::Client
