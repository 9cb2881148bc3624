#pragma once
#include <span>

#include "server/Rules.hpp"
#include "server/games/Campaigns.hpp"

// Creates answers about a campaign from its record, without changing it.
namespace Gushmere::Server {

GameSummary Summarize(const MpCampaign& campaign);
std::vector<const MpPlayer*> RankPlayers(const MpCampaign& campaign);  // returns all players, with the winner first

// Returns whether a year is complete: all its levels have been played, and both auctions for the next year are over.
inline bool IsComplete(const MpCampaign& campaign, int occasion) {
    return occasion >= MpCampaign::STARTING_OCCASION && occasion < campaign.CampaignOccasion;
}

Models::OccasionData DescribeOccasion(const MpCampaign& campaign, const MpPlayer& asker);
Models::OccasionRecap DescribeRecap(const MpCampaign& campaign, const MpPlayer& asker, int occasion,
                                    std::span<const BadgeRule> rules);
// Describes an estate that the player owns, for playing or watching its level. The result contains the rules with which
// the server also checks the level.
Models::LevelInputConfig DescribeLand(const MpCampaign& campaign, int playerID, int occasion);
// Returns the recording of a level. The commands are missing if they have already been moved out of the game's record.
std::optional<Models::EstateReplay> DescribeReplay(const MpCampaign& campaign, const MpPlayer& player, int occasion);
Models::EndGameStats DescribeEnd(const MpCampaign& campaign);

}  // namespace Gushmere::Server
