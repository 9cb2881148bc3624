#pragma once
#include <string>
#include <vector>

namespace Gushmere {
struct LevelStats;
}

namespace Gushmere::Client {

// Returns the total income and expenses of a campaign's levels, one per line.
std::vector<std::string> GetCampaignTotals(const LevelStats& total, bool sellsPetrol);

}  // namespace Gushmere::Client
