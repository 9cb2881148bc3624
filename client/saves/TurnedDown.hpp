#pragma once
#include <string>

#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// Which save the player's devices don't go on with, as one of them has settled: another one that still has it keeps it
// beside. That stands among what he was told.
void TurnDown(GlobalProgress& progress, const std::string& name, DateTime stamp);
bool IsTurnedDown(const GlobalProgress& progress, const std::string& name, DateTime stamp);

}  // namespace Gushmere::Client
