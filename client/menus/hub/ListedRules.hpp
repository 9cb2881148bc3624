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

// Loads the rules of all listed campaigns. They are necessary to determine whose turn it is.
class ListedRules {
public:
    // Requests the rules that are still missing, and calls `haveCome` when some have arrived. Must be called once for
    // each new list, because it also repeats failed requests.
    void Fetch(Engine::PromiseOwner owner, const std::vector<Models::ActiveCampaign>& campaigns,
               const std::function<void()>& haveCome);
    void Forget() { *this = {}; }
    // Returns why rules were last missing.
    const std::string& GetTrouble() const { return trouble; }

    // Returns whether the server has marked the game as damaged. The server then lists the game without its rules.
    static bool IsDamaged(const Models::ActiveCampaign& game) { return game.DefinitionName.empty(); }

    std::vector<Models::ActiveCampaign> FilterKnown(std::vector<Models::ActiveCampaign> campaigns) const;
    // Returns data about a campaign. The campaign's rules must already be loaded.
    LobbyGames::CampaignFacts FindFacts(const Models::ActiveCampaign& campaign) const;

private:
    // The rules of each campaign. An entry is null if its rules are being requested or can't be read.
    std::map<std::pair<std::string, int>, Campaign::CampaignPtr> definitions;
    std::string trouble;
};

}  // namespace Gushmere::Client
