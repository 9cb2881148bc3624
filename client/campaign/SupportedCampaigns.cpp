#include "client/campaign/SupportedCampaigns.hpp"

#include <string>
#include <vector>

#include "client/campaign/CampaignKind.hpp"
#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/level/Level.hpp"
#include "core/level/PlayableRules.hpp"

namespace Gushmere::Client {

void RequireSupportedTown(const Campaign::Campaign& definition) {
    CampaignKind::Of(definition);
    std::vector<std::string> all = Campaign::FindTownFaults(definition);
    for (const Campaign::CampaignBuilding& building : definition.Buildings) {
        if (!GuyMapping::Get().Find(building.Guy)) all.push_back("there is no character " + building.Guy);
    }
    for (const Campaign::SaloonOfferDefinition& offer : definition.SaloonOffers) {
        if (!Localization::KeyExists(offer.Localization)) all.push_back("nobody can offer " + offer.Name);
    }
    constexpr int MostYears = 60;  // twice as many as the game's own campaigns have; saves contain a report of each
    if (definition.GetMaxOccasions() > MostYears) all.push_back("there are too many years");
    if (std::ssize(definition.PossibleTenants) < definition.NumPlayers) all.push_back("there are too few tenants");
    std::string faults;
    for (const std::string& fault : all) faults += (faults.empty() ? "" : ", ") + fault;
    if (!faults.empty()) throw UnplayableRules(faults);
}

void RequireSupportedCampaign(const Campaign::Campaign& definition) {
    RequireSupportedTown(definition);
    TryRules(definition.Config);
    if (!definition.DeepModeLevelConfigName.empty()) TryRules(definition.DeepModeConfig);
}

}  // namespace Gushmere::Client
