#pragma once
#include "client/online/FrameCosmeticData.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A row of the leaderboard. It only shows the rank until its score has arrived.
class HighscoreEntry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, own), (Engine::Child<Engine::Image>, medal),
                     (Engine::Child<Engine::Label>, rank), (Engine::Child<FrameCosmeticData>, portrait),
                     (Engine::Child<Engine::Button>, profile), (Engine::Child<Engine::Label>, username),
                     (Engine::Child<Engine::Label>, depth), (Engine::Child<Engine::Label>, money),
                     (Engine::Child<Engine::Button>, replayButton), (Engine::Child<Engine::Button>, banButton))

    void ShowRank(int ranking);
    void ShowScore(int ranking, const Multiplayer::Models::PlayerScore& score);
};

}  // namespace Gushmere::Client
