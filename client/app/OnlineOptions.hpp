#pragma once
#include <string>
#include <vector>

namespace Gushmere::Client {

// The command-line options for online games: --server ADDRESS, --campaign-to-load ID and --single-game-to-load ID. If
// the game is already running, a second start passes its options to the first one.
struct OnlineOptions {
    std::string Server{}, CampaignToLoad{}, SingleGameToLoad{};
};
// Removes the options; rejects addresses without encryption.
OnlineOptions ReadOnlineWords(std::vector<std::string>& words);
// May be called during a game: everything is saved, and the start screen opens for a new server.
void GoOnline(const OnlineOptions& words);
// Handles all options of a second start. Options that a running game can't apply are reported there.
void HandleSecondStart(std::vector<std::string> words);

}  // namespace Gushmere::Client
