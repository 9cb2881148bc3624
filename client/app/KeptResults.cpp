#include "client/app/KeptResults.hpp"

#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

std::map<int, int> KeptResults::Send(Engine::PromiseOwner owner, const std::vector<Models::SingleGameInfo>& games) {
    std::map<int, int> earned;
    for (const Models::SingleGameInfo& game : games) {
        const int match = game.MatchID;
        if (game.PlayedLevel) continue;  // one that comes too late is sent, too: the server's answer says so
        const auto [one, isNew] = found.try_emplace(match);
        if (isNew) one->second = MultiplayerSingleGame::FindResult(match);
        if (!one->second) continue;
        earned[match] = one->second->Score;
        if (!underWay.insert(match).second) continue;
        MultiplayerSingleGame::SendResult(match, game.ServerAddress, *one->second)
            .Catch(owner, [](const std::exception&) {})  // later, then
            .Then(owner, [this, match] {
                underWay.erase(match);
                found.erase(match);
            });
    }
    return earned;
}

}  // namespace Gushmere::Client
