#pragma once
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

class DrillfestChallengeDefinition;

// The Drillfest's challenges: those that were left in the middle, and all that may be begun, each with its medal.
class DrillfestMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, continueChallenges), (Engine::Child<Engine::List>, challenges),
                     (Engine::Child<Engine::Label>, medalCount),
                     (Engine::Child<Engine::Label>, locked),  // how many wait for lands that aren't reached yet
                     (Engine::Child<Engine::Button>, reset), (Engine::Child<Engine::Button>, back))

    void Created() override;
    void Enabled() override;

private:
    void ShowAll();
    void ShowChallenge(Engine::ListRow& row, const DrillfestChallengeDefinition& challenge);
    void Start(const DrillfestChallengeDefinition& challenge);
    void AskToReset();
    void ResetDrillfestData();

    float fullHeight = 0;  // of the challenges, while nothing was left in the middle
};

}  // namespace Gushmere::Client
