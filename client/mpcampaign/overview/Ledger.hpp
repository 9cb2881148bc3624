#pragma once
#include <span>
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"
#include "core/multiplayer/PlayMessages.hpp"

// Extracts the data for the pages of the overview from the recaps of an online campaign. Entries that refer to unknown
// players or land are left out.
namespace Gushmere::Client {

using Recaps = std::vector<Multiplayer::Models::OccasionRecap>;
using Seats = std::vector<Multiplayer::Models::PlayerInfo>;

// Returns the order in which all pages list the players.
Seats SortSeats(Seats seats);

enum class SeatKind { Person, Machine, Free };
SeatKind GetKind(const Multiplayer::Models::PlayerInfo& seat);

// The data for all pages of the overview.
struct LedgerData {
    Seats Players;  // sorted by SortSeats
    Recaps Years;
    std::vector<Multiplayer::Models::AuctionedEstate> Estates;
    Campaign::CampaignPtr Definition;
};

// One line for each player, with a value for each year.
using Lines = std::vector<std::vector<float>>;

// ---- Land

struct LandBid {
    int PlayerID = 0, Bid = 0;
    int OilSupply = 0;  // in thousands of barrels
};
struct OccasionLandBids {
    int Occasion = 0;           // the year at the end of which this auction took place
    std::vector<LandBid> Bids;  // only winning bids, sorted in ascending order
};
// Returns the land bids of each year. Years without bids are left out.
std::vector<OccasionLandBids> GetLandBids(const Recaps& recaps,
                                          std::span<const Multiplayer::Models::AuctionedEstate> estates);

// ---- Profits

Lines GetProfits(const Recaps& recaps, const Seats& seats, int years);

// ---- Shares

struct StockSale {
    int WinnerID = -1, Bid = 0, Stocks = 0;  // WinnerID -1: not sold
};
std::vector<StockSale> GetStockSales(const Recaps& recaps, int years);
// Returns the players' shares after each sale.
Lines GetStocksHeld(std::span<const StockSale> sales, const Seats& seats);
// Returns the value that one banknote must have so that the highest bid fits into the available space.
int GetNoteValue(int largestBid, float room);
int CountNotes(int bid, int noteValue);  // returns the number of banknotes for a bid, at least one

// ---- Upgrades

struct Purchases {
    std::vector<std::string> Upgrades;
    int Spent = 0;
};
// Returns the purchases of each player in each year.
std::vector<std::vector<Purchases>> GetPurchases(const Recaps& recaps, const Seats& seats,
                                                 const Campaign::Campaign& definition);

// ---- Charts

// Returns the labels beside a chart with values from 0 to `upper`, from top to bottom.
std::vector<int> GetScale(float upper, int rows);
std::string FormatShortMoney(int amount);  // returns an amount as text, shortened from 10,000 on, such as "¥12k"
// Moves positions apart until the distance between neighbours is at least `gap`, within the given range if possible.
std::vector<float> SpreadApart(const std::vector<float>& places, float gap, float low, float high);

}  // namespace Gushmere::Client
