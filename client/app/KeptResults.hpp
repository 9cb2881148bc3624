#pragma once
#include <functional>
#include <map>
#include <optional>
#include <set>

#include "client/app/MultiplayerSingleGame.hpp"

namespace Gushmere::Client {

// What the player has earned in online games whose server hasn't heard of it, because it was gone when the year was
// over. It is sent as soon as it can be. Screens that ask for the player's games own one: levels don't end meanwhile.
class KeptResults {
public:
    // Sends those of these games whose results are kept. Returns what was earned in them, by match or campaign.
    std::map<int, int> Send(Engine::PromiseOwner owner, const std::vector<Models::SingleGameInfo>& games);
    std::map<int, int> Send(Engine::PromiseOwner owner, const std::vector<Models::ActiveCampaign>& campaigns);

private:
    using Sender = std::function<Engine::Promise<>(const LevelProgressData& level)>;
    // What the others may see of it is the server's: here is only what the player's own note says.
    struct Kept {
        std::map<int, std::optional<LevelProgressData>> Found;
        std::set<int> UnderWay;
        void Send(Engine::PromiseOwner owner, int game, const Sender& send, std::map<int, int>& earned);
    };
    Kept matches, years;
};

}  // namespace Gushmere::Client
