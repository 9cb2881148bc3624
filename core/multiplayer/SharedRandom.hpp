#pragma once
#include "core/maths/LCPrng.hpp"

namespace Gushmere::Multiplayer {

// What online campaigns draw from: never stored, since everything it generates is. Each thread has one, seeded by the
// system, so that campaigns needn't wait for each other.
LCPrng& SharedRandom();

}  // namespace Gushmere::Multiplayer
