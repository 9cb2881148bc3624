#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/multiplayer/MatchMessages.hpp"

// What is told of everybody when an online campaign is over.
namespace Gushmere::Client {

using EndGamePlayer = Multiplayer::Models::EndGamePlayerStats;

// A title and, for each player, his name and his number: the highest first.
struct CreditsRow {
    std::string Title;
    std::vector<std::string> Names, Stats;
};

// -1 if the game plays him, from the start or in place of somebody who left.
int GetUser(const EndGamePlayer& player);
std::string GetPlayerName(const EndGamePlayer& player);
std::vector<EndGamePlayer> GetRanking(const Multiplayer::Models::EndGameStats& stats);

// "¥12.40 a barrel"
std::string FormatStatValue(double value, std::string_view label);
// All that is known of anybody: machines have fewer numbers than people, and a dash in place of the others. What there
// are no words for is left out.
std::vector<CreditsRow> MakeCredits(const Multiplayer::Models::EndGameStats& stats);

}  // namespace Gushmere::Client
