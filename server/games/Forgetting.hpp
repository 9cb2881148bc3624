#pragma once
#include "server/Call.hpp"

// Players who are deleted go in steps, so that nobody waits for all of them at once: at first nobody can be them any
// more, then they leave one game after the other.
namespace Gushmere::Server {

void BeginToForget(Call& call, int32_t user);
bool ForgetSome(Call& call, int32_t user);  // the next step. False: nothing is left of him
bool ForgetPlayer(Call& call);              // what nobody asks for: a step of somebody's

// Machines take over what others still play. Who is forgotten leaves finished ones, too.
void GiveUpCampaign(Call& call, int32_t game, int32_t user, bool isForgotten);
void GiveUpMatch(Call& call, int32_t match, int32_t user, bool isForgotten);

}  // namespace Gushmere::Server
