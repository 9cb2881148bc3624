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

// The rules of the campaigns that a server lists. Without them nobody can say whose move it is.
class ListedRules {
public:
    // Asks for those that are missing, and tells when some have come. What can't be had now is asked for with the next
    // list.
    void Fetch(Engine::PromiseOwner owner, const std::vector<Models::ActiveCampaign>& campaigns,
               const std::function<void()>& haveCome);
    void Forget() { *this = {}; }
    const std::string& GetTrouble() const { return trouble; }  // why some can't be had now; empty: they can

    // Damaged, says its server: it knows the game, but not what is played there.
    static bool IsDamaged(const Models::ActiveCampaign& game) { return game.DefinitionName.empty(); }

    std::vector<Models::ActiveCampaign> ChooseKnown(std::vector<Models::ActiveCampaign> campaigns) const;
    LobbyGames::CampaignFacts FindFacts(const Models::ActiveCampaign& campaign) const;  // of a known one

private:
    std::map<std::pair<std::string, int>, Campaign::CampaignPtr> definitions;  // null: asked for
    std::string trouble;
};

}  // namespace Gushmere::Client
