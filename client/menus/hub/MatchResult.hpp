#pragma once
#include <vector>

#include "client/menus/hub/ResultSheet.hpp"

namespace Gushmere::Client {

// Who earned what in an online single game: a sheet for each player, the lowest result first.
class MatchResult : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, rows), (std::string, sheet, "menus/hub/result_sheet"),
                     (Engine::Child<Engine::Button>, close), (Engine::Child<Engine::Touchable>, skipOverlay),
                     (float, dropDelay, 0.7f), (float, stampDelay, 0.3f))

    void Created() override;
    // Remembers that the player has seen it. Who comes back from a recording finds it as he left it.
    void Show(int match, const std::string& server, const Multiplayer::Models::SingleGameResult& result,
              bool isKnown = false);

private:
    Engine::Routine Display();
    void SkipAnimations();
    void Watch(int match, const std::string& server, const ResultSheet::Player& player);
    std::vector<Engine::Handle<ResultSheet>> sheets;  // the best first
};

}  // namespace Gushmere::Client
