#pragma once
#include <string>
#include <vector>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "core/campaign/Campaign.hpp"

namespace Gushmere::Client {

// A player's result of a year.
struct LevelRecapRow {
    MultiplayerCampaign::PlayerInfo Info;
    int Profit = 0;
    int Refund = 0;  // the part of it that came back for the land, which wins no year
    int Occasion = 0;
    int Interest = 0;                           // on the player's loans
    std::vector<Campaign::SaloonOffer> Offers;  // those accepted by the player
    std::vector<std::string> Upgrades;          // bought by the player
    std::string Badge;                          // an award for something remarkable; usually empty
    bool IsWinner = false;
    int Entry = 0;  // the order of appearance, beginning with the lowest result
};

// Returns the rows in the order of the server's list. The player with the highest profit has won the year, even if they
// have left since then. If several are equal, it is the first of the server's list.
std::vector<LevelRecapRow> GetLevelRecap(const Multiplayer::Models::OccasionRecap& recap,
                                         const std::vector<MultiplayerCampaign::PlayerInfo>& players,
                                         const Campaign::Campaign& definition);

}  // namespace Gushmere::Client
