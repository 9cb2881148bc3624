#pragma once
#include "server/Call.hpp"

// Games that nobody will open again, and a bound on those that somebody may open.
namespace Gushmere::Server {

void DeleteGame(Call& call, int32_t id);   // a campaign
void DeleteMatch(Call& call, int32_t id);  // a game of one level

// Before somebody looks for a game: of two such requests at the same time, the second one sees what the first one
// found.
void LockPlayer(Call& call);
void ExpectRoomForGame(Call& call);  // refuses who plays in too many already

// What nobody asks for: one of them at a time.
bool ClearGames(Call& call);

}  // namespace Gushmere::Server
