#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/multiplayer/MatchMessages.hpp"

// The statistics that are shown at the end of an online campaign.
namespace Gushmere::Client {

using EndGamePlayer = Multiplayer::Models::EndGamePlayerStats;

// A statistic: its title, and the name and value of each player, sorted in descending order.
struct CreditsRow {
    std::string Title;
    std::vector<std::string> Names, Stats;
};

// Returns the user's id, or -1 for an AI, even if the AI has replaced a user.
int GetUser(const EndGamePlayer& player);
std::string GetPlayerName(const EndGamePlayer& player);
std::vector<EndGamePlayer> GetRanking(const Multiplayer::Models::EndGameStats& stats);

// Formats a value with its unit, such as "¥12.40 a barrel".
std::string FormatStatValue(double value, std::string_view label);
// Creates rows for all available statistics. Values that AIs don't have are shown as a dash. Statistics without a
// translated title are left out.
std::vector<CreditsRow> MakeCredits(const Multiplayer::Models::EndGameStats& stats);

}  // namespace Gushmere::Client
