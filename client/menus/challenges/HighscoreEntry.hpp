#pragma once
#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A row of the leaderboard. It only shows the rank until its score has arrived.
class HighscoreEntry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, backgroundImage),  // marks the player's own row
                     (Engine::Child<Engine::Image>, medal), (Engine::Child<Engine::Image>, laurel),
                     (Engine::Child<Engine::Label>, rank), (Engine::Child<Engine::Button>, profile),
                     (Engine::Child<Engine::Label>, username), (Engine::Child<Engine::Label>, depth),
                     (Engine::Child<Engine::Label>, money), (Engine::Child<Engine::Button>, replayButton),
                     (Engine::Child<Engine::Button>, banButton),
                     // the colours of the texts: of every second row, of the others, and of the player's own
                     (Engine::Color, evenColor), (Engine::Color, unevenColor), (Engine::Color, currentPlayer),
                     (Engine::Color, moneyColor))

    void ShowRank(int ranking);
    void ShowScore(int ranking, const Multiplayer::Models::PlayerScore& score);

private:
    void Init(int ranking, bool isPlayer);
};

}  // namespace Gushmere::Client
