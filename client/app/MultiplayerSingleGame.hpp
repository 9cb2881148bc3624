#pragma once
#include "client/online/MultiplayerManager.hpp"
#include "engine/async/Routine.hpp"

namespace Gushmere::Client {

// Online games in which several people play the same level independently. The server replays each result and ranks the
// players.
class MultiplayerSingleGame {
public:
    // Opens the player's unfinished level, or everybody's results if the game is over. A result that the server hasn't
    // received yet is sent again. Does nothing if the player has to wait for others. The page that starts this routine
    // ends it when the player leaves.
    static Engine::Routine OpenGame(Models::SingleGameInfo game);
    static void LoadGame(const Models::SingleGameLevelInfo& level);
    static Engine::Promise<Models::SingleGameResult> GetMatchResult(int match, const std::string& server);
    static Engine::Promise<Models::GetChallengeReplay> GetReplay(int match, int player, const std::string& server);
};

}  // namespace Gushmere::Client
