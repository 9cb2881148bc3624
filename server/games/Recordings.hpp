#pragma once
#include "server/Call.hpp"

// What players pressed in their levels. It lies apart from the games, which every request reads, and comes along only
// when somebody watches.
namespace Gushmere::Server {

// A sent list of commands as it is stored: who sends the same again sends the same text. One that isn't such a list, or
// is longer than a level can have, stays as it is: its check says so.
std::string PackRecording(const std::string& sent);

void StoreRecording(Call& call, Recording recording);  // of a finished level, which its player keeps
bool IsStored(Call& call, const Recording& recording);
std::string ReadRecording(Call& call, int32_t game, int32_t player, int32_t occasion);  // refuses where there is none

}  // namespace Gushmere::Server
