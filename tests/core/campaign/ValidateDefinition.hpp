#pragma once
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"

namespace Gushmere::Campaign {

// Returns the errors in a definition, one per line; empty if it can be played. The level rules and the rivals' model
// must be loaded.
std::vector<std::string> ValidateDefinition(const Campaign& campaign);

}  // namespace Gushmere::Campaign
