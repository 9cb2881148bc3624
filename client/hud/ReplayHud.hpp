#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The caption over a replay, in place of what one buys.
class ReplayHud : public LevelComponent {
public:
#define REPLAY_HUD_FIELDS(F)                            \
    F(Engine::Child<Engine::Label>, usernameText, {})   \
    F(Engine::Child<Engine::Label>, replayInfoText, {}) \
    F(Engine::Child<Engine::Label>, loanText, {})
    GUSHMERE_FIELDS(REPLAY_HUD_FIELDS)
#undef REPLAY_HUD_FIELDS

    void Start() override;
    void Update() override;
};

}  // namespace Gushmere::Client
