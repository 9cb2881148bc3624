#pragma once
#include <vector>

#include "server/Call.hpp"

// Games that nobody will open again, and a bound on those that somebody may open.
namespace Gushmere::Server {

void DeleteGame(Call& call, int32_t id);   // a campaign
void DeleteMatch(Call& call, int32_t id);  // a game of one level

// Whoever gets a seat is locked first, before games and lobbies: of two requests at the same time, the second one sees
// what the first one did, and nobody who is being deleted sits down.
void LockPlayers(Call& call, std::vector<int32_t> users);
bool IsHere(Call& call, int32_t user);  // not deleted
void ExpectRoomForGame(Call& call);     // refuses who plays in too many already; the oldest finished ones go

void LeaveFinished(Call& call, int32_t game, int32_t user);  // or damaged: a campaign
void LeaveMatch(Call& call, Match match, MatchSeat seat);    // of a locked match. Who has played stays in the results

// What nobody asks for: one of them at a time.
bool ClearGames(Call& call);

}  // namespace Gushmere::Server
