#pragma once
#include <cstdint>
#include <string>

#include "client/app/ReplayInfo.hpp"
#include "core/level/DateTime.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"

// Texts about challenges and their scores, for the main menu, the leaderboard and profiles.
namespace Gushmere::Client {

inline constexpr const char* DeepProvince = "deepmode";

// Returns a player's result as text: the money or, in deep levels whose bottom wasn't reached, the depth.
std::string FormatChallengeScore(const std::string& province, int money, int depth);
std::string GetScorerName(const Multiplayer::Models::PlayerScore& score);

// Returns a text such as "Ends in 3 hours 20 minutes" with the two largest units. Empty if the challenge is over.
std::string FormatTimeLeft(int64_t seconds);

bool LastsSeveralDays(DateTime start, DateTime end);
ReplayInfo DescribeChallenge(const std::string& player, DateTime start, DateTime end);

}  // namespace Gushmere::Client
