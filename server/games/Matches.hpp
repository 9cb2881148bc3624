#pragma once
#include "server/Call.hpp"

// Games of one level, public and private.
namespace Gushmere::Server {

// Creates a random level within the limits that authors have set for the land.
Models::SingleGameLevelInfo DrawLevel(Call& call);
Models::SingleGameLevelInfo DescribeLevel(const Call& call,
                                          const Area& area);  // returns a level whose supplies aren't set yet
int32_t Draw(const Area::Range& range);

Match OpenMatch(Call& call, const Models::SingleGameLevelInfo& level, Models::QueueType queue, int seats);
void TakeSeat(Call& call, Match& match, int32_t user);  // adds a player; the match must be locked
// Stores the match. It is complete when all players have finished and nobody can join, or when its time is up.
void UpdateMatch(Call& call, Match match);

// Records an accepted level for the seat.
void RecordLevel(Call& call, MatchSeat seat, const Multiplayer::LevelCheck& level, const std::string& commands);

// Background tasks: filling matches with AIs, and playing the AIs' levels.
bool FillMatchWithAIs(Call& call);  // fills the free seats of a match with AIs if nobody else joins
bool PlayAiLevel(Call& call);       // returns false if there was nothing to do
bool EndExpiredMatch(Call& call);

}  // namespace Gushmere::Server
