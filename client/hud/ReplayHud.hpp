#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The caption over a replay, in place of what one buys.
class ReplayHud : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, usernameText), (Engine::Child<Engine::Label>, replayInfoText),
                     (Engine::Child<Engine::Label>, loanText))

    void Start() override;
    void Update() override;
};

// The number that makes a land, for who wants to play it again.
class SceneSwitcherSeedDisplay : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, singleGameOnly))

    void Update() override;
};

}  // namespace Gushmere::Client
