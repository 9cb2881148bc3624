#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// In deep mode: how deep the deepest joint lies, beside it.
class DepthLabel : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, depthText))

    void Update() override;

private:
    int shown = 0;
};

}  // namespace Gushmere::Client
