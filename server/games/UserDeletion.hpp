#pragma once
#include "server/Call.hpp"

// Deletes players in small steps, so that other requests needn't wait long. First the account can't be used any more,
// then the player leaves one game after another.
namespace Gushmere::Server {

void StartDeletion(Call& call, int32_t user);
bool DeleteNextPart(Call& call, int32_t user);  // performs the next step; false if nothing is left
bool DeletePlayerData(Call& call);              // background task: performs one step for any deleted player

// Lets AIs take over the player's running games. A deleted player also leaves finished games.
void GiveUpCampaign(Call& call, int32_t game, int32_t user, bool isForgotten);
void GiveUpMatch(Call& call, int32_t match, int32_t user, bool isForgotten);

}  // namespace Gushmere::Server
