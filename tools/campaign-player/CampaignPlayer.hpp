#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/campaign/CampaignData.hpp"
#include "core/player/ScriptedPlayer.hpp"

// Somebody who plays whole campaigns with the real rules: bids for land and stocks, shops with an eye on the price, and
// plays every level. For the balance of campaigns; it knows what a person at the table would know.
namespace Gushmere::Campaign {

enum class StockExchange { Clock, Sealed, Vantrel };
StockExchange FindStockExchange(const Campaign& campaign);

// How a sound player goes about a level: by what these rules offer and this land holds.
PlayStyle ChooseStyle(const LevelConfig& rules, const LevelGenInput& land);

// What each invention and saloon deal adds to one level's earnings: the mean of the same levels with and without it.
using Worth = std::map<std::string, double, std::less<>>;
Worth MeasureWorth(const Campaign& campaign, int levels, int threads);

struct Story {
    struct Year {
        int Money = 0;  // in the town, before the land auction
        int RivalMoney = 0;
        int Profit = 0;
        int RivalProfit = 0;
        int LandPrice = 0;
        int StockPrice = 0;
        bool BoughtStocks = false;
        // The land auction: how often somebody lost land he held, the player among them, and what the dearest land
        // fetched.
        bool Auctioned = false;
        int Overbids = 0;
        int PlayerOverbids = 0;
        int DearestLand = 0;
    };
    struct Seat {
        std::string Name;
        int Profile = -1;
        int Stocks = 0;
        int64_t Earned = 0;
        float Deepest = 0;
        std::vector<std::string> Upgrades;
    };
    bool Won = false;
    bool Bankrupt = false;
    int Money = 0;  // the player's at the end
    std::string Winner;
    std::vector<Year> Years;
    std::vector<int> Depths;  // reached in each deep level, in metres
    std::vector<Seat> Seats;  // the human's is the first
    std::map<std::string, int> DealsOffered;
    std::map<std::string, int> DealsTaken;
    int Artifacts = 0;  // different ones found or bought
};

// The limits that the Drillfest sets its players, the friends beside them online, and how they borrow. The defaults are
// those of an ordinary campaign.
struct Limits {
    int YearsWithoutLoans = 0;
    int YearsOfSale = 0;    // of each invention; 0: for ever
    std::string Character;  // empty: everybody gets his turn
    size_t Friends = 0;     // of the rivals, who earn as much as the player; who wins, wins for all of them
    int YearsOnCredit = 0;  // the last years, in which the player borrows whatever outbids everybody for the shares
};

// Plays the campaign to its end. `skill` scales what the player earns in a level, for people above or below the script.
Story PlayCampaign(const CampaignPtr& campaign, const Worth& worth, uint64_t seed, double skill = 1,
                   const Limits& limits = {});

}  // namespace Gushmere::Campaign
