#pragma once
#include "core/maths/Seeds.hpp"

namespace Gushmere::Multiplayer {

// Where online campaigns take their seeds from: the system's chance, asked anew for each thing. A mixed one could be
// worked out from another that a client was told. Each thread has its own, and tests put another in its place.
SeedSource& OnlineSeeds();

}  // namespace Gushmere::Multiplayer
