#pragma once
#include <string>
#include <vector>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "core/campaign/Campaign.hpp"

namespace Gushmere::Client {

// What a player made of a year.
struct LevelRecapRow {
    MultiplayerCampaign::PlayerInfo Info;
    int Profit = 0;
    int Refund = 0;  // the part of it that came back for the land, which wins no year
    int Occasion = 0;
    int Interest = 0;                           // for what he had borrowed
    std::vector<Campaign::SaloonOffer> Offers;  // that he took
    std::vector<std::string> Upgrades;          // that he bought
    std::string Badge;                          // for something remarkable; mostly none
    bool IsWinner = false;
    int Entry = 0;  // his turn to be shown: who made least comes first
};

// In the order of the server's list. The best of all players has won the year, even if he isn't here any more; of equal
// ones the first that the server names.
std::vector<LevelRecapRow> GetLevelRecap(const Multiplayer::Models::OccasionRecap& recap,
                                         const std::vector<MultiplayerCampaign::PlayerInfo>& players,
                                         const Campaign::Campaign& definition);

}  // namespace Gushmere::Client
