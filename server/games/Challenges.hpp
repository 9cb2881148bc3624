#pragma once
#include "server/Call.hpp"

// Levels for all players: one a day, and one for the weekend.
namespace Gushmere::Server {

// Creates today's and the next challenge if they are missing. There is no gap between them.
bool PlanChallenges(Call& call);

std::optional<Challenge> FindCurrentChallenge(Call& call);

void DeleteChallengeResults(Call& call, int32_t user);

}  // namespace Gushmere::Server
