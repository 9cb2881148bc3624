#pragma once
#include <cstdint>
#include <vector>

#include "server/Call.hpp"

namespace Gushmere::Server {

// Gives each of a game's players who hasn't chosen a portrait yet one that nobody else in their games wears.
void DressNewcomers(Call& call, std::vector<int32_t> users);

}  // namespace Gushmere::Server
