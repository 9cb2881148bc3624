#pragma once
#include <string>
#include <vector>

namespace Gushmere::Client {

// The start's words about campaigns: --campaign NAME, --character NAME, --anew. Goes on with that campaign, or with the
// one that was played last; begins one where there is none, or where --anew asks for it.
struct CampaignWords {
    std::string Campaign{}, Character{};
    bool IsAnew = false;
    bool AreGiven() const { return IsAnew || !Campaign.empty() || !Character.empty(); }
};
CampaignWords ReadCampaignWords(std::vector<std::string>& words);            // takes them out
std::string TakeValue(std::vector<std::string>& words, const char* option);  // likewise; empty if it isn't there
void PlayCampaign(const CampaignWords& words);
std::string GetLastPlayedCampaign();  // its save's name; the first one's without any

}  // namespace Gushmere::Client
