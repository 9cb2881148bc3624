#pragma once
#include "server/Call.hpp"

// Deletes players in small steps, so that other requests needn't wait long. First the account is disabled, then the
// player leaves one game after another.
namespace Gushmere::Server {

void StartDeletion(Call& call, int32_t user);
bool DeleteNextPart(Call& call, int32_t user);  // performs one step of a user's deletion; returns false after the last
bool DeletePlayerData(Call& call);              // background task: continues the deletion of a player's data

// Makes the player leave a game, with an AI taking over if the game is still running. `isForgotten` is set for a
// deleted player, who also disappears from finished games.
void GiveUpCampaign(Call& call, int32_t game, int32_t user, bool isForgotten);
void GiveUpMatch(Call& call, int32_t match, int32_t user, bool isForgotten);

}  // namespace Gushmere::Server
