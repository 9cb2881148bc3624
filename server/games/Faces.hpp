#pragma once
#include <cstdint>
#include <vector>

#include "server/Call.hpp"

namespace Gushmere::Server {

// Assigns a portrait to each player who hasn't chosen one. If possible, nobody else in the player's games uses the same
// portrait.
void AssignPortraits(Call& call, std::vector<int32_t> users);

// Returns a player's portrait and frame. The list is empty for players who have neither chosen any nor joined a game.
// Players whose portrait was assigned in a game have no frame.
std::vector<int32_t> GetCosmetics(Call& call, int32_t user);

}  // namespace Gushmere::Server
