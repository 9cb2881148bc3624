#pragma once
#include <span>
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"
#include "core/multiplayer/PlayMessages.hpp"

// What an online campaign's recaps tell of all its years, page by page. Whatever names a player or land that isn't
// there is left out alone.
namespace Gushmere::Client {

using Recaps = std::vector<Multiplayer::Models::OccasionRecap>;
using Seats = std::vector<Multiplayer::Models::PlayerInfo>;

// All pages name the players in this order.
Seats SortSeats(Seats seats);

enum class SeatKind { Person, Machine, Free };
SeatKind GetKind(const Multiplayer::Models::PlayerInfo& seat);

// All that the pages tell of.
struct LedgerData {
    Seats Players;  // sorted
    Recaps Years;
    std::vector<Multiplayer::Models::AuctionedEstate> Estates;
    Campaign::CampaignPtr Definition;
};

// A line for each player, with a value for each year that has been told of.
using Lines = std::vector<std::vector<float>>;

// ---- Land

struct LandBid {
    int PlayerID = 0, Bid = 0;
    int OilSupply = 0;  // thousands
};
struct OccasionLandBids {
    int Occasion = 0;           // after whose levels it was sold
    std::vector<LandBid> Bids;  // that won, the lowest first
};
// Years in which nobody bid are left out.
std::vector<OccasionLandBids> GetLandBids(const Recaps& recaps,
                                          std::span<const Multiplayer::Models::AuctionedEstate> estates);

// ---- Profits

Lines GetProfits(const Recaps& recaps, const Seats& seats, int years);

// ---- Stocks

struct StockSale {
    int WinnerID = -1, Bid = 0, Stocks = 0;  // -1: nobody has got them
};
std::vector<StockSale> GetStockSales(const Recaps& recaps, int years);
Lines GetStocksHeld(std::span<const StockSale> sales, const Seats& seats);  // after each sale
// What a banknote of the bars stands for, if the highest bar has room for so many.
int GetNoteValue(int largestBid, float room);
int CountNotes(int bid, int noteValue);  // at least one

// ---- Inventions

struct Purchases {
    std::vector<std::string> Upgrades;
    int Spent = 0;
};
// For each year those of each player.
std::vector<std::vector<Purchases>> GetPurchases(const Recaps& recaps, const Seats& seats,
                                                 const Campaign::Campaign& definition);

// ---- Charts

// What stands beside a chart's lines from 0 to this, from top to bottom.
std::vector<int> GetScale(float upper, int rows);
std::string FormatShortMoney(int amount);  // "¥12k" from 10,000 on
// Moves places along a line apart until there is a gap between them, and keeps them between both ends if they fit.
std::vector<float> SpreadApart(const std::vector<float>& places, float gap, float low, float high);

}  // namespace Gushmere::Client
