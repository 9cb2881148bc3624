#pragma once
#include <map>
#include <span>
#include <string>
#include <vector>

#include "core/multiplayer/MpCampaign.hpp"
#include "server/Rules.hpp"

// Praise for a year's most remarkable levels.
namespace Gushmere::Server {

// All that a level deserves. Who gets what is decided among all who played that year.
std::vector<Multiplayer::MpLevelBadge> FindBadges(std::span<const BadgeRule> rules,
                                                  std::span<const Multiplayer::MpCampaignStats::Reading> level,
                                                  int playerID, int occasion);

// The badges by their players, of one year. Each goes to its best, and nobody gets two: the rarer, which stands first
// among the rules, is his.
std::map<int32_t, std::string> AwardBadges(std::span<const BadgeRule> rules,
                                           std::span<const Multiplayer::MpLevelBadge> deserved);

}  // namespace Gushmere::Server
