#include "client/menus/hub/ListedRules.hpp"

#include "base/Log.hpp"
#include "client/campaign/MultiplayerDefinitions.hpp"
#include "client/online/Refusals.hpp"

namespace Gushmere::Client {
namespace {

std::pair<std::string, int> GetDefinitionName(const Models::ActiveCampaign& game) {
    return {game.DefinitionName, game.DefinitionVersion};
}

}  // namespace

void ListedRules::Fetch(Engine::PromiseOwner owner, const std::vector<Models::ActiveCampaign>& campaigns,
                        const std::function<void()>& haveCome) {
    for (const Models::ActiveCampaign& game : campaigns) {
        const auto name = GetDefinitionName(game);
        if (IsDamaged(game) || !definitions.try_emplace(name).second) continue;
        MultiplayerDefinitions::ForCurrentServer()
            .GetCampaign(name.first, name.second)
            .Then(owner,
                  [this, name, haveCome](const Campaign::CampaignPtr& definition) {
                      definitions[name] = definition;
                      trouble.clear();
                      haveCome();
                  })
            .Catch(owner, [this, name, haveCome](const std::exception& error) {
                definitions.erase(name);
                trouble = ExplainRefusal(error);
                Base::Log("LobbyMenu").Warn("Games of {} can't be listed: {}", name.first, error.what());
                haveCome();
            });
    }
}

std::vector<Models::ActiveCampaign> ListedRules::FilterKnown(std::vector<Models::ActiveCampaign> campaigns) const {
    std::erase_if(campaigns, [this](const auto& game) {
        const auto definition = definitions.find(GetDefinitionName(game));
        return !IsDamaged(game) && (definition == definitions.end() || !definition->second);
    });
    return campaigns;
}

LobbyGames::CampaignFacts ListedRules::FindFacts(const Models::ActiveCampaign& campaign) const {
    const Campaign::Campaign& rules = *definitions.at(GetDefinitionName(campaign));
    const int last = rules.GetMaxOccasions(), occasion = campaign.PlayerOccasion;
    return {last, occasion < 2 ? "start" : occasion > last ? "endgame" : rules.GetProvince(occasion)};
}

}  // namespace Gushmere::Client
