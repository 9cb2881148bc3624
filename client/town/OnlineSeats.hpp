#pragma once
#include <string>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TownState.hpp"

namespace Gushmere::Client {

// What another player still has to do before the year can continue. The warning before leaving town depends on it.
struct SeatStatus {
    bool IsLoading = false;  // the player's data hasn't arrived yet
    bool LandAuctionRequired = false, StockAuctionRequired = false, PlayingLevel = false;
    bool Finished = false;
    bool IsBot = false;  // whether the player is an AI; nobody has to wait for AIs
    bool operator==(const SeatStatus&) const = default;
};
SeatStatus GetSeatStatus(const MultiplayerCampaign& online, const Campaign::CampaignData& data, int playerID);

// Returns the warning for a player who leaves the town while others are waiting for them, or an empty text if nobody is
// waiting.
std::string GetLeaveWarning(const TownState& town);

}  // namespace Gushmere::Client
