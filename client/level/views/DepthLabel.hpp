#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// In deep mode: how deep the deepest joint lies, beside it.
class DepthLabel : public LevelComponent {
public:
#define DEPTH_LABEL_FIELDS(F) F(Engine::Child<Engine::Label>, depthText, {})
    GUSHMERE_FIELDS(DEPTH_LABEL_FIELDS)
#undef DEPTH_LABEL_FIELDS

    void Update() override;

private:
    int shown = 0;
};

}  // namespace Gushmere::Client
