#pragma once
#include <string>
#include <vector>

namespace Gushmere::Client {

// The command-line options for campaigns: --campaign NAME, --character NAME and --anew. They continue that campaign or,
// without a name, the one that was played last. If there is none, or with --anew, a new one begins.
struct CampaignOptions {
    std::string Campaign{}, Character{};
    bool StartsNew = false;
    bool HasAny() const { return StartsNew || !Campaign.empty() || !Character.empty(); }
};
CampaignOptions ReadCampaignWords(std::vector<std::string>& words);  // removes the options from `words`
// Does the same for one option; empty if it is missing.
std::string TakeValue(std::vector<std::string>& words, const char* option);
void PlayCampaign(const CampaignOptions& words);
std::string GetLastPlayedCampaign();  // the name of its save; the first campaign if none was played

}  // namespace Gushmere::Client
