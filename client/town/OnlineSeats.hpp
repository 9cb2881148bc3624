#pragma once
#include <string>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TownState.hpp"

namespace Gushmere::Client {

// What a rival of an online campaign still has to do before the year can go on.
struct SeatStatus {
    bool IsLoading = false;  // nothing is known of him yet
    bool LandAuctionRequired = false, StockAuctionRequired = false, PlayingLevel = false;
    bool Finished = false;
    bool IsBot = false;  // who is never waited for
    bool operator==(const SeatStatus&) const = default;
};
SeatStatus GetSeatStatus(const MultiplayerCampaign& online, const Campaign::CampaignData& data, int playerID);

// What a player is told who leaves the town; empty if nobody waits for him.
std::string GetLeaveWarning(const TownState& town);

}  // namespace Gushmere::Client
