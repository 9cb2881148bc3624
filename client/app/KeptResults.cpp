#include "client/app/KeptResults.hpp"

#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

void KeptResults::Kept::Send(Engine::PromiseOwner owner, int game, const Sender& send, std::map<int, int>& earned) {
    const std::optional<LevelProgressData>& level = Found.at(game);
    if (!level) return;
    earned[game] = level->Score;
    if (!UnderWay.insert(game).second) return;
    auto isRefused = std::make_shared<bool>(false);
    send(*level)
        .Catch(owner,
               [isRefused](const std::exception& error) {
                   const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
                   *isRefused = refusal && refusal->Response.Status == 400;  // else later, then
               })
        .Then(owner, [this, game, isRefused] {
            UnderWay.erase(game);
            *isRefused ? Found[game].reset() : static_cast<void>(Found.erase(game));
        });
}

std::map<int, int> KeptResults::Send(Engine::PromiseOwner owner, const std::vector<Models::SingleGameInfo>& games) {
    std::map<int, int> earned;
    for (const Models::SingleGameInfo& game : games) {
        const int match = game.MatchID;
        if (game.PlayedLevel) continue;  // one that comes too late is sent, too: the server's answer says so
        if (!matches.Found.contains(match)) matches.Found[match] = MultiplayerSingleGame::FindResult(match);
        const auto send = [&](const LevelProgressData& level) {
            return MultiplayerSingleGame::SendResult(match, game.ServerAddress, level);
        };
        matches.Send(owner, match, send, earned);
    }
    return earned;
}

// A year that is refused stays, and its note calls the player: in the campaign he hears why.
std::map<int, int> KeptResults::Send(Engine::PromiseOwner owner, const std::vector<Models::ActiveCampaign>& campaigns) {
    std::map<int, int> earned;
    const int user = MultiplayerManager::Instance()->Session.UserID;
    for (const Models::ActiveCampaign& game : campaigns) {
        const auto own = std::ranges::find(game.PlayerStatuses, user, &Models::PlayerStatus::UserID);
        if (game.GameFinished || own == game.PlayerStatuses.end()) continue;
        if (!years.Found.contains(game.ID))
            years.Found[game.ID] = CampaignManager::Instance()->FindUnacceptedLevel(game.ID);
        auto& level = years.Found[game.ID];
        if (level && level->Occasion != own->PlayerOccasion) level.reset();  // it is booked, or its time has run out
        const auto send = [&](const LevelProgressData& kept) {
            return MultiplayerCampaign::Instance()->SendLevel(game.ID, kept, game.CampaignServerUrl);
        };
        years.Send(owner, game.ID, send, earned);
    }
    return earned;
}

}  // namespace Gushmere::Client
