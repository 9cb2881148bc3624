#include "client/menus/hub/ListedRules.hpp"

#include <algorithm>
#include <memory>
#include <utility>

#include "base/Log.hpp"
#include "client/campaign/MultiplayerDefinitions.hpp"
#include "client/online/Refusals.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

constexpr size_t MostRules = 30;  // the number of definitions that are kept in memory

static std::pair<std::string, int> GetDefinitionName(const Models::ActiveCampaign& game) {
    return {game.DefinitionName, game.DefinitionVersion};
}

void ListedRules::Fetch(Engine::PromiseOwner owner, const std::vector<Models::ActiveCampaign>& campaigns,
                        const std::function<void()>& haveCome) {
    std::erase_if(definitions, [&](const auto& known) {
        return std::ranges::find(campaigns, known.first, GetDefinitionName) == campaigns.end();
    });
    const auto isLogged = std::make_shared<bool>(false);  // one line is enough for each list
    for (const Models::ActiveCampaign& game : campaigns) {
        const auto name = GetDefinitionName(game);
        if (IsDamaged(game) || definitions.size() >= MostRules || !definitions.try_emplace(name).second) continue;
        MultiplayerDefinitions::ForCurrentServer()
            .GetCampaign(name.first, name.second)
            .Then(owner,
                  [this, name, haveCome](const Campaign::CampaignPtr& definition) {
                      definitions[name] = definition;
                      haveCome();
                  })
            .Catch(owner, [this, name, haveCome, isLogged](const std::exception& error) {
                // Rules that this version of the game can't read aren't requested again.
                if (dynamic_cast<const Engine::HttpError*>(&error)) definitions.erase(name);
                trouble = ExplainRefusal(error);
                if (!std::exchange(*isLogged, true))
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
