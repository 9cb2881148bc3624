#pragma once
#include <string>

#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class DrillfestChallengeDefinition;

// "Yours: ¥9,600. More than ¥14,000 wins the next medal."
std::string DescribeDrillfestScore(const DrillfestChallengeDefinition& challenge);

// In a level or town of the Drillfest: the medal in the corner, and touched, what is asked here. Elsewhere it is away.
class DrillfestInfoPanelUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, inDrillfestIndicatorButton),
                     (Engine::Child<Engine::Node>, note),  // while it is open
                     (Engine::Child<Engine::Label>, challengeName),
                     (Engine::Child<Engine::Label>, challengeDescription), (Engine::Child<Engine::Label>, score),
                     (Engine::Child<Engine::Image>, currentMedalImage))

    void Created() override;
    void Start() override;

private:
    void Show();
};

}  // namespace Gushmere::Client
