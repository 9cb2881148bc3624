#pragma once
#include <cstdint>

namespace Gushmere::Client {

// Stands in place of the occasion where a land of the menu was left: the rules of its area hold, not the usual ones.
inline constexpr int32_t LandOfTheMenu = 1;

}  // namespace Gushmere::Client
