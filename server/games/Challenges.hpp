#pragma once
#include "server/Call.hpp"

// Levels for all players: one a day, and one for the weekend.
namespace Gushmere::Server {

// Creates the current and the next challenge if they don't exist yet, so that there is always one to play.
bool PlanChallenges(Call& call);

std::optional<Challenge> FindCurrentChallenge(Call& call);

void DeleteChallengeResults(Call& call, int32_t user);

}  // namespace Gushmere::Server
