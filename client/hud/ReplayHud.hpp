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

// The number that makes a land, for who wants to play it again.
class SceneSwitcherSeedDisplay : public Engine::Component {
public:
#define SEED_DISPLAY_FIELDS(F) F(bool, singleGameOnly, false)
    GUSHMERE_FIELDS(SEED_DISPLAY_FIELDS)
#undef SEED_DISPLAY_FIELDS

    void Update() override;
};

}  // namespace Gushmere::Client
