#pragma once
#include <cstdint>
#include <vector>

#include "server/Call.hpp"

namespace Gushmere::Server {

// Assigns a portrait to each player who hasn't chosen one. If possible, nobody else in the player's games uses the same
// portrait.
void AssignPortraits(Call& call, std::vector<int32_t> users);

}  // namespace Gushmere::Server
