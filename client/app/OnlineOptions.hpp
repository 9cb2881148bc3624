#pragma once
#include <string>
#include <vector>

namespace Gushmere::Client {

// The command-line options for online games: --server ADDRESS, --campaign-to-load ID and --single-game-to-load ID. If
// the game is already running, starting it again passes the options to the running game.
struct OnlineOptions {
    std::string Server{}, CampaignToLoad{}, SingleGameToLoad{};
};
// Reads the options and removes them from `words`. Throws for server addresses that IsValidUrl rejects.
OnlineOptions ReadOnlineOptions(std::vector<std::string>& words);
// Applies the options, even during a game. The game is saved first; if the options name another server, the start
// screen opens.
void GoOnline(const OnlineOptions& words);
// Handles the options when the game is started while it is already running. Those that can't be applied now are
// reported to the player.
void HandleSecondStart(std::vector<std::string> words);

}  // namespace Gushmere::Client
