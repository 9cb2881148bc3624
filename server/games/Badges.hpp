#pragma once
#include <map>
#include <span>
#include <string>
#include <vector>

#include "core/multiplayer/MpCampaign.hpp"
#include "server/Rules.hpp"

// Awards for the most remarkable levels of a year.
namespace Gushmere::Server {

// Returns all badges that a level qualifies for. AwardBadges then chooses the winners among all players of that year.
std::vector<Multiplayer::MpLevelBadge> FindBadges(std::span<const BadgeRule> rules,
                                                  std::span<const Multiplayer::MpCampaignStats::Reading> level,
                                                  int playerID, int occasion);

// Returns the badges of a year by player. Each badge goes to the best candidate. A player who deserves several gets
// only the rarest one, which is the first of them in the rules.
std::map<int32_t, std::string> AwardBadges(std::span<const BadgeRule> rules,
                                           std::span<const Multiplayer::MpLevelBadge> deserved);

}  // namespace Gushmere::Server
