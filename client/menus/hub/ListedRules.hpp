#pragma once
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "client/menus/hub/LobbyGames.hpp"
#include "core/campaign/Campaign.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Loads the rules of all listed campaigns, which are necessary to determine whose turn it is.
class ListedRules {
public:
    // Requests missing rules, and calls back when some have arrived. If a request fails, it is repeated with the next
    // list.
    void Fetch(Engine::PromiseOwner owner, const std::vector<Models::ActiveCampaign>& campaigns,
               const std::function<void()>& haveCome);
    void Forget() { *this = {}; }
    const std::string& GetTrouble() const { return trouble; }  // why some rules are missing; empty if none are

    // Returns whether the server has marked the game as damaged. It then knows the game but not its rules.
    static bool IsDamaged(const Models::ActiveCampaign& game) { return game.DefinitionName.empty(); }

    std::vector<Models::ActiveCampaign> ChooseKnown(std::vector<Models::ActiveCampaign> campaigns) const;
    // The campaign's rules must be loaded.
    LobbyGames::CampaignFacts FindFacts(const Models::ActiveCampaign& campaign) const;

private:
    std::map<std::pair<std::string, int>, Campaign::CampaignPtr> definitions;  // null while they are being requested
    std::string trouble;
};

}  // namespace Gushmere::Client
