#pragma once
#include "server/Call.hpp"

// Games of one level: those that anybody may join and private ones.
namespace Gushmere::Server {

// A level as authors describe its land: anything within its limits.
Models::SingleGameLevelInfo DrawLevel(Call& call);
Models::SingleGameLevelInfo DescribeLevel(const Call& call,
                                          const Area& area);  // its rules; the supplies are still open
int32_t Draw(const Area::Range& range);

Match OpenMatch(Call& call, const Models::SingleGameLevelInfo& level, Models::QueueType queue, int seats);
void TakeSeat(Call& call, Match& match, int32_t user);  // of a locked match
// Stores the match. It is complete when all have played and nobody can join, or when time is up.
void SettleMatch(Call& call, Match match);

// An accepted level of that seat.
void BookLevel(Call& call, MatchSeat seat, const Multiplayer::LevelCheck& level, const std::string& commands);

// What nobody asks for: machines play their levels, matches end.
bool FillMatchWithMachines(Call& call);  // one that nobody else joins
bool PlayForMachine(Call& call);         // false: there was nothing to do
bool EndLateMatch(Call& call);

}  // namespace Gushmere::Server
