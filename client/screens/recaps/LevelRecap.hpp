#pragma once
#include <string>
#include <vector>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "core/campaign/Campaign.hpp"

namespace Gushmere::Client {

// The result of a player's level in one year.
struct LevelRecapRow {
    MultiplayerCampaign::PlayerInfo Info;
    int Profit = 0;
    int Refund = 0;  // the refund for the land; ignored when the year's winner is determined
    int Occasion = 0;
    int Interest = 0;                           // the interest on the player's loans
    std::vector<Campaign::SaloonOffer> Offers;  // the offers that the player has accepted
    std::vector<std::string> Upgrades;          // the upgrades that the player has bought
    std::string Badge;                          // an award for something remarkable; usually empty
    bool IsWinner = false;
    int Entry = 0;  // the position in the order of appearance; the lowest result appears first
};

// Returns the rows in the order of the server's list. The player with the highest profit has won the year, even if they
// have left since then. If several players have the same profit, the first one in the list has won.
std::vector<LevelRecapRow> GetLevelRecap(const Multiplayer::Models::OccasionRecap& recap,
                                         const std::vector<MultiplayerCampaign::PlayerInfo>& players,
                                         const Campaign::Campaign& definition);

}  // namespace Gushmere::Client
