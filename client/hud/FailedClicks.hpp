#pragma once
#include "client/level/LevelView.hpp"
#include "engine/input/Touchable.hpp"

namespace Gushmere::Client {

// Explains why a click has no effect: on a button that has reached its limit, or on a building for which nothing is
// left to buy. A click on a rig without a pipe shows how to drag one, and a click on a building with offers opens an
// offer.
class FailedClicks : public LevelComponent {
public:
    void Start() override;
    void Update() override;

private:
    bool ClickOffer(Engine::Node& building);
    void HandleGroundClick(const Engine::PointerEvent& event);
};

}  // namespace Gushmere::Client
