#pragma once
#include <map>
#include <optional>
#include <set>

#include "client/app/MultiplayerSingleGame.hpp"

namespace Gushmere::Client {

// What the player has earned in online games whose server hasn't heard of it, because it was gone when the year was
// over. It is sent as soon as it can be. Screens that ask for the player's games own one: levels don't end meanwhile.
class KeptResults {
public:
    // Sends those of these games whose results are kept. Returns what was earned in them, by match.
    std::map<int, int> Send(Engine::PromiseOwner owner, const std::vector<Models::SingleGameInfo>& games);

private:
    std::map<int, std::optional<LevelProgressData>> found;
    std::set<int> underWay;
};

}  // namespace Gushmere::Client
