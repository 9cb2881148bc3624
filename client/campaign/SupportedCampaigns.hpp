#pragma once
#include "core/campaign/Campaign.hpp"

namespace Gushmere::Client {

// Throws UnplayableRules, with the reason, if this game can't show the campaign's town. Every definition is checked
// when it is read from a file, a save or a server.
void RequireSupportedTown(const Campaign::Campaign& definition);

// Throws if this game can't show the campaign's town, or can't play its levels. The definition must include the level
// rules.
void RequireSupportedCampaign(const Campaign::Campaign& definition);

}  // namespace Gushmere::Client
