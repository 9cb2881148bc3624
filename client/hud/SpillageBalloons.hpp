#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// While the camera looks underground: a balloon at the upper edge over each rig that is about to spill.
class SpillageBalloons : public LevelComponent {
public:
    void Update() override;

private:
    std::vector<Engine::Node*> balloons;  // its own children, by the rig's number
};

}  // namespace Gushmere::Client
