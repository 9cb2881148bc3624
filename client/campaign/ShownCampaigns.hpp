#pragma once
#include "core/campaign/Campaign.hpp"

namespace Gushmere::Client {

// Throws UnplayableRules for a campaign whose town this game can't show, and names what is wrong. Every definition is
// checked when it is read, from a file, a save or a server.
void RequireShownTown(const Campaign::Campaign& definition);

// The same for a definition that has its level rules, which are checked as well.
void RequireShownCampaign(const Campaign::Campaign& definition);

}  // namespace Gushmere::Client
