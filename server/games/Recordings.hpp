#pragma once
#include "server/Call.hpp"

// Recordings of levels. They are stored separately from the games, because every request reads its game, and are loaded
// only when somebody watches them.
namespace Gushmere::Server {

// Converts received commands to their stored form, so that a repeated submission gives the same text. Text that isn't a
// valid command list stays unchanged; the check of the level rejects it.
std::string PackRecording(const std::string& sent);

void StoreRecording(Call& call, Recording recording);  // stores the recording of a finished level
bool IsStored(Call& call, const Recording& recording);
// Returns a recording. Refuses the request if there is none.
std::string ReadRecording(Call& call, int32_t game, int32_t player, int32_t occasion);

}  // namespace Gushmere::Server
