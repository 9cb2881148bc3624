#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// While the surface isn't visible, shows a warning at the upper edge of the screen above each rig that is about to
// overflow.
class SpillageBalloons : public LevelComponent {
public:
    void Update() override;

private:
    std::vector<Engine::Node*> balloons;  // child nodes, indexed by rig
};

}  // namespace Gushmere::Client
