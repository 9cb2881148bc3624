#pragma once
#include <string>
#include <vector>

#include "client/menus/hub/ResultSheet.hpp"

namespace Gushmere::Client {

// The results of an online game of one level, with a sheet for each player. The lowest result appears first.
class MatchResult : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, rows), (std::string, sheet, "menus/hub/result_sheet"),
                     (Engine::Child<Engine::Button>, close), (Engine::Child<Engine::Touchable>, skipOverlay),
                     (float, dropDelay, 0.7f), (float, stampDelay, 0.3f))

    void Created() override;
    // Shows the result and records that the player has seen it. If the player returns from watching a recording, the
    // result appears without an animation.
    void Show(int match, const std::string& server, const Multiplayer::Models::SingleGameResult& result,
              bool isKnown = false);

private:
    Engine::Routine Display();
    void SkipAnimations();
    Engine::Routine Watch(int match, std::string server, ResultSheet::Player player);
    std::vector<Engine::Handle<ResultSheet>> sheets;  // the best result comes first
};

}  // namespace Gushmere::Client
