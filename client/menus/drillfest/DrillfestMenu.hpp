#pragma once
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

class DrillfestChallengeDefinition;

// The challenges of the Drillfest: unfinished runs, and all available ones with their medals.
class DrillfestMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, continueChallenges), (Engine::Child<Engine::List>, challenges),
                     (Engine::Child<Engine::Label>, medalCount),
                     // locked: shows the number of challenges on lands that aren't unlocked yet
                     (Engine::Child<Engine::Label>, locked), (Engine::Child<Engine::Button>, reset),
                     (Engine::Child<Engine::Button>, back))

    void Created() override;
    void Enabled() override { ShowAll(); }

private:
    void ShowAll();
    void ShowChallenge(Engine::ListRow& row, const DrillfestChallengeDefinition& challenge);
    void Start(const DrillfestChallengeDefinition& challenge);
    void AskToReset();
    void ResetDrillfestData();

    float fullHeight = 0;  // the height of the challenge list if there are no unfinished runs
};

}  // namespace Gushmere::Client
