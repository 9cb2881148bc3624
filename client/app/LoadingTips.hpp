#pragma once
#include <vector>

#include "client/foundation/content/Tip.hpp"

namespace Gushmere::Client {

// The advice that suits what the player has reached, and what he plays.
std::vector<const Tip*> GetLoadingTips();

}  // namespace Gushmere::Client
