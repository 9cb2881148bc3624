#pragma once
#include <vector>

#include "server/Call.hpp"

// Deletes games that nobody will open any more, and limits the number of other games.
namespace Gushmere::Server {

void DeleteGame(Call& call, int32_t id);   // deletes a campaign
void DeleteMatch(Call& call, int32_t id);  // deletes a game of one level
void DeleteLobby(Call& call, int32_t id);  // deletes a game that hasn't begun, with its invitations

// Locks users. Must be called before users get a seat, and before games and lobbies are locked. If two requests arrive
// simultaneously, the second one then sees the changes of the first, and no deleted user gets a seat.
void LockPlayers(Call& call, std::vector<int32_t> users);
bool IsHere(Call& call, int32_t user);  // false if the user was deleted
// Refuses users who are in too many running games, and removes their oldest finished games.
void CheckGameLimit(Call& call);

void LeaveFinishedCampaign(Call& call, int32_t game, int32_t user);  // leaves a campaign that is finished or damaged
// Removes a player from a match, which must be locked. Players who have finished stay in the results.
void LeaveMatch(Call& call, Match match, MatchSeat seat);

// Deletes one old game in the background. Returns false if there is none.
bool DeleteOldGame(Call& call);

}  // namespace Gushmere::Server
