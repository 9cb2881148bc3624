#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/campaign/CampaignData.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "core/player/ScriptedPlayer.hpp"

// Plays whole campaigns by the real rules, to balance them: bids for land and shares, buys upgrades that pay off, and
// plays every level. It uses only what a human player would know.
namespace Gushmere::Campaign {

// Returns the kind of share auction that the campaign's town has.
StockAuctionKind FindStockExchange(const Campaign& campaign);

// Returns the play style that a sensible player would choose for a level with these rules on this land.
PlayStyle ChooseStyle(const LevelConfig& rules, const LevelGenInput& land);

// How much each upgrade and saloon deal adds to the earnings of one level: the average difference between equal levels
// with and without the upgrade or deal.
using Worth = std::map<std::string, double, std::less<>>;
Worth MeasureWorth(const Campaign& campaign, int levels, int threads);

struct Story {
    struct Year {
        int Money = 0;  // the player's money when the town opens, before the land auction
        int RivalMoney = 0;
        int Profit = 0;
        int RivalProfit = 0;
        int LandPrice = 0;
        int StockPrice = 0;
        bool BoughtStocks = false;
        // These fields describe the year's land auction: whether there was one, how often anybody was outbid, how often
        // the player was outbid, and the highest price.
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
    int Money = 0;  // the player's money at the end
    std::string Winner;
    std::vector<Year> Years;
    std::vector<int> Depths;  // the depth reached in each deep level, in metres
    std::vector<Seat> Seats;  // the human player's seat is the first
    std::map<std::string, int> DealsOffered;
    std::map<std::string, int> DealsTaken;
    int Artifacts = 0;  // the number of different artefacts that were found or bought
};

// The rules for a simulated player: the Drillfest's limits, the number of friends in an online campaign, and how the
// player borrows. The defaults are those of an ordinary campaign.
struct Limits {
    int YearsWithoutLoans = 0;
    int YearsOfSale = 0;    // years for which each upgrade is for sale; 0 means for ever
    std::string Character;  // the character to play; if empty, it depends on the seed
    // The number of rivals that stand in for human friends and earn as much as the player. If one of them wins, the
    // campaign counts as won.
    size_t Friends = 0;
    int YearsOnCredit = 0;  // number of final years in which the player outbids all rivals on credit
};

// Plays the campaign to its end. `skill` multiplies the player's earnings, to simulate players who are better or worse
// than the script.
Story PlayCampaign(const CampaignPtr& campaign, const Worth& worth, uint64_t seed, double skill = 1,
                   const Limits& limits = {});

}  // namespace Gushmere::Campaign
