#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the depth of the deepest joint in deep mode.
class DepthLabel : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, depthText))

    void Update() override;

private:
    int shown = 0;
};

}  // namespace Gushmere::Client
