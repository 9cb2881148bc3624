#pragma once
#include <span>

#include "server/Rules.hpp"
#include "server/games/Campaigns.hpp"

// What a campaign's record says, as clients read it. Nothing here changes anything.
namespace Gushmere::Server {

GameSummary Summarize(const MpCampaign& campaign);
std::vector<const MpPlayer*> RankPlayers(const MpCampaign& campaign);  // the winner first

// An occasion is complete when its levels are played and both auctions for the next one are over.
inline bool IsComplete(const MpCampaign& campaign, int occasion) {
    return occasion >= MpCampaign::STARTING_OCCASION && occasion < campaign.CampaignOccasion;
}

Models::OccasionData DescribeOccasion(const MpCampaign& campaign, const MpPlayer& asker);
Models::OccasionRecap DescribeRecap(const MpCampaign& campaign, const MpPlayer& asker, int occasion,
                                    std::span<const BadgeRule> rules);
// Of an estate that the player owns, to play it or to watch it: its rules are those of the check.
Models::LevelInputConfig DescribeLand(const MpCampaign& campaign, int playerID, int occasion);
// Without its commands, unless they still lie in the game's record.
std::optional<Models::EstateReplay> DescribeReplay(const MpCampaign& campaign, const MpPlayer& player, int occasion);
Models::EndGameStats DescribeEnd(const MpCampaign& campaign);

}  // namespace Gushmere::Server
