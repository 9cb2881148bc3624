#pragma once
#include <string>
#include <vector>

namespace Gushmere {
struct LevelStats;
}

namespace Gushmere::Client {

// All that a campaign's levels have brought and cost so far, line by line.
std::vector<std::string> GetCampaignTotals(const LevelStats& total, bool sellsPetrol);

}  // namespace Gushmere::Client
