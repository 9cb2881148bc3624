/*
 * Selects candidates for badges level by level and then one winner for each badge. The rule's ID
 * links the two steps, and the order of the rules decides which badge a player keeps.
 */
#include "server/games/Badges.hpp"

#include <algorithm>

namespace Gushmere::Server {

using Multiplayer::MpLevelBadge;

std::vector<MpLevelBadge> FindBadges(std::span<const BadgeRule> rules,
                                     std::span<const Multiplayer::MpCampaignStats::Reading> level, int playerID,
                                     int occasion) {
    // A reading that the level lacks counts as zero and is still compared with the bounds.
    const auto read = [&](const std::string& key) {
        const auto reading = std::ranges::find(level, key, &Multiplayer::MpCampaignStats::Reading::Key);
        return reading == level.end() ? Fix64::Zero() : reading->Value;
    };
    std::vector<MpLevelBadge> badges;
    for (const BadgeRule& rule : rules) {
        const bool isRemarkable = std::ranges::all_of(rule.Remarkable, [&](const BadgeRule::Bound& bound) {
            const double value = read(bound.Reading).Double();
            // A missing bound is replaced by the value itself and so always holds: with only Least
            // = 5, a value of 7 passes as 7 >= 5 and 7 <= 7.
            return value >= bound.Least.value_or(value) && value <= bound.Most.value_or(value);
        });
        if (isRemarkable) badges.push_back({rule.ID, playerID, read(rule.Reading), occasion});
    }
    return badges;
}

std::map<int32_t, std::string> AwardBadges(std::span<const BadgeRule> rules, std::span<const MpLevelBadge> deserved) {
    std::map<int32_t, std::string> awarded;
    for (const BadgeRule& rule : rules) {
        const MpLevelBadge* best = nullptr;
        for (const MpLevelBadge& badge : deserved) {
            // In a tie, the earlier candidate wins.
            if (badge.ID == rule.ID && (!best || badge.Value > best->Value)) best = &badge;
        }
        // Keeps a badge from an earlier rule. The later badge then goes to nobody, not to the
        // runner-up.
        if (best) awarded.try_emplace(best->PlayerID, rule.ID);
    }
    return awarded;
}

}  // namespace Gushmere::Server
