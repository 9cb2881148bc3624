#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The title above a recording, in place of the toolbar.
class ReplayHud : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, usernameText), (Engine::Child<Engine::Label>, replayInfoText),
                     (Engine::Child<Engine::Label>, loanText))

    void Start() override;
    void Update() override;
};

// Shows the level's seed, so that players can use the same land again.
class SceneSwitcherSeedDisplay : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, singleGameOnly))

    void Update() override;
};

}  // namespace Gushmere::Client
