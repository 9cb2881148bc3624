#pragma once
#include "server/Call.hpp"

// Levels that the server sets everybody: one a day, and one for the weekend.
namespace Gushmere::Server {

// Makes today's and the next one, where they are missing. They follow each other without a gap.
bool PlanChallenges(Call& call);

std::optional<Challenge> FindCurrentChallenge(Call& call);

void ForgetChallenges(Call& call, int32_t user);

}  // namespace Gushmere::Server
