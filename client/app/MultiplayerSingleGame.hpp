#pragma once
#include "client/online/MultiplayerManager.hpp"

namespace Gushmere::Client {

// Online single games: one level that several people play, each for himself. Their server plays each level again and
// tells who earned most.
class MultiplayerSingleGame {
public:
    // What comes next for the player: his level, as he left it, or his result once more if the server hasn't got it;
    // the lobby with everybody's result when the game is over. Nothing where he has to wait for the others.
    static Engine::Promise<> OpenGame(const Models::SingleGameInfo& game);
    static void LoadGame(const Models::SingleGameLevelInfo& level);
    static Engine::Promise<Models::SingleGameResult> GetMatchResult(int match, const std::string& server);
    static Engine::Promise<Models::GetChallengeReplay> GetReplay(int match, int player, const std::string& server);
};

}  // namespace Gushmere::Client
