#pragma once
#include <string>

#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class DrillfestChallengeDefinition;

// Returns a text such as "Yours: ¥9'600. More than ¥14'000 wins the next medal."
std::string DescribeDrillfestScore(const DrillfestChallengeDefinition& challenge);

// Shows the player's medal in the corner of a Drillfest level or town, and the description of the challenge when the
// player clicks it. Hidden in other games.
class DrillfestInfoPanelUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, inDrillfestIndicatorButton),
                     (Engine::Child<Engine::Node>, note),  // visible while the panel is open
                     (Engine::Child<Engine::Label>, challengeName),
                     (Engine::Child<Engine::Label>, challengeDescription), (Engine::Child<Engine::Label>, score),
                     (Engine::Child<Engine::Image>, currentMedalImage))

    void Created() override;
    void Start() override;

private:
    void Show();
};

}  // namespace Gushmere::Client
