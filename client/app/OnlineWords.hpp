#pragma once
#include <string>
#include <vector>

namespace Gushmere::Client {

// The start's words about online games: --server ADDRESS, --campaign-to-load ID, --single-game-to-load ID. A second
// start hands its own to the game that is open, which does what they say.
struct OnlineWords {
    std::string Server{}, CampaignToLoad{}, SingleGameToLoad{};
};
OnlineWords ReadOnlineWords(std::vector<std::string>& words);  // takes them out; refuses a server that isn't safe
// Also while something is played: it is saved, and the start screen opens for another server.
void GoOnline(const OnlineWords& words);
// All that another start was told. What the open game can't do is said there.
void HearOtherStart(std::vector<std::string> words);

}  // namespace Gushmere::Client
