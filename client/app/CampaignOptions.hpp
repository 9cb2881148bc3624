#pragma once
#include <string>
#include <vector>

#include "client/campaign/CampaignKind.hpp"

namespace Gushmere::Client {

// The command-line options for campaigns: --campaign NAME, --character NAME and --anew. The game continues the named
// campaign or, without a name, the one that was played last. If there is no such save, or with --anew, a new campaign
// begins. It then uses the character, and the previous save is archived.
struct CampaignOptions {
    std::string Campaign{}, Character{};
    bool StartsNew = false;
    bool HasAny() const { return StartsNew || !Campaign.empty() || !Character.empty(); }
};
// Reads the options and removes them from `words`.
CampaignOptions ReadCampaignOptions(std::vector<std::string>& words);
void PlayCampaign(const CampaignOptions& options);
// Returns the campaign that was played last. If there are no saves, returns the first campaign.
const CampaignKind& GetLastPlayedCampaign();

}  // namespace Gushmere::Client
