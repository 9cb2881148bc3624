#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/multiplayer/MatchMessages.hpp"

// The statistics that are shown at the end of an online campaign.
namespace Gushmere::Client {

using EndGamePlayer = Multiplayer::Models::EndGamePlayerStats;

// A title with the name and the value of each player, sorted in descending order.
struct CreditsRow {
    std::string Title;
    std::vector<std::string> Names, Stats;
};

// Returns -1 for an AI, also if it has replaced a user.
int GetUser(const EndGamePlayer& player);
std::string GetPlayerName(const EndGamePlayer& player);
std::vector<EndGamePlayer> GetRanking(const Multiplayer::Models::EndGameStats& stats);

// Formats a value with its unit, such as "¥12.40 a barrel".
std::string FormatStatValue(double value, std::string_view label);
// Creates rows for all available statistics. AIs have fewer values than humans, and missing ones are shown as a dash.
// Values without a text are left out.
std::vector<CreditsRow> MakeCredits(const Multiplayer::Models::EndGameStats& stats);

}  // namespace Gushmere::Client
