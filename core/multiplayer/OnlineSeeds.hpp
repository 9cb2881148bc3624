#pragma once
#include "core/maths/Seeds.hpp"

namespace Gushmere::Multiplayer {

// Returns this thread's source of seeds for online campaigns, which reads each seed from the operating system's random
// generator. If seeds were derived from each other, a client could compute one from another. Tests can replace the
// source.
SeedSource& OnlineSeeds();

}  // namespace Gushmere::Multiplayer
