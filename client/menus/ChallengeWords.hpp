#pragma once
#include <cstdint>
#include <string>

#include "client/app/ReplayInfo.hpp"
#include "core/level/DateTime.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"

// What is said of a challenge and its scores: on the main menu, on the board and in a player's profile.
namespace Gushmere::Client {

inline constexpr const char* DeepProvince = "deepmode";

// In the deep what counts is how far one came, until somebody comes through to the bottom.
std::string ShowChallengeScore(const std::string& province, int money, int depth);
std::string ShowDepth(int depth);  // of a score: 10 are a metre
std::string ShowRank(int rank);    // "4th"
std::string NamePlayer(const Multiplayer::Models::PlayerScore& score);

// "Ends in 3 hours 20 minutes": the two largest units. Empty once it is over.
std::string ShowTimeLeft(int64_t seconds);

bool LastsSeveralDays(DateTime start, DateTime end);
ReplayInfo DescribeChallenge(const std::string& player, DateTime start, DateTime end);

}  // namespace Gushmere::Client
