#include "client/mpcampaign/overview/Ledger.hpp"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "client/foundation/texts/Money.hpp"

namespace Gushmere::Client {

using Multiplayer::Models::OccasionRecap;
using Multiplayer::Models::PlayerRecap;

static const OccasionRecap* FindYear(const Recaps& recaps, int occasion) {
    const auto found = std::ranges::find(recaps, occasion, &OccasionRecap::Occasion);
    return found == recaps.end() ? nullptr : &*found;
}

static const PlayerRecap* FindPlayer(const OccasionRecap* recap, int playerID) {
    return recap ? recap->FindPlayer(playerID) : nullptr;
}

static int CountYears(const Recaps& recaps, int most) {
    int last = 0;
    for (const OccasionRecap& recap : recaps) last = std::max(last, std::min(recap.Occasion, most));
    return last;
}

Seats SortSeats(Seats seats) {
    std::ranges::stable_sort(seats, {}, &Multiplayer::Models::PlayerInfo::PlayerID);
    return seats;
}

SeatKind GetKind(const Multiplayer::Models::PlayerInfo& seat) {
    return seat.IsBot ? SeatKind::Machine : seat.UserID == -1 ? SeatKind::Free : SeatKind::Person;
}

std::vector<OccasionLandBids> GetLandBids(const Recaps& recaps,
                                          std::span<const Multiplayer::Models::AuctionedEstate> estates) {
    std::vector<OccasionLandBids> years;
    for (const OccasionRecap& recap : recaps) {
        const auto hasOffered = [](const PlayerRecap& player) { return !player.LandAuctionOffers.empty(); };
        if (std::ranges::none_of(recap.PlayerRecaps, hasOffered)) continue;
        OccasionLandBids& year = years.emplace_back(recap.Occasion);
        for (const PlayerRecap& player : recap.PlayerRecaps) {
            if (player.BoughtEstateIndex < 0) continue;
            const auto land = std::ranges::find(estates, player.BoughtEstateIndex,
                                                &Multiplayer::Models::AuctionedEstate::EstateIndex);
            const int oil = land == estates.end() ? 0 : land->OilSupply / 1000;
            year.Bids.push_back({player.PlayerID, player.WinningLandAuctionBid, oil});
        }
        std::ranges::stable_sort(year.Bids, {}, &LandBid::Bid);
    }
    std::ranges::stable_sort(years, {}, &OccasionLandBids::Occasion);
    return years;
}

Lines GetProfits(const Recaps& recaps, const Seats& seats, int years) {
    Lines lines(seats.size());
    for (int occasion = 1; occasion <= CountYears(recaps, years); ++occasion) {
        const OccasionRecap* recap = FindYear(recaps, occasion);
        for (size_t i = 0; i < seats.size(); ++i) {
            const PlayerRecap* player = FindPlayer(recap, seats[i].PlayerID);
            lines[i].push_back(player ? static_cast<float>(player->Profit) : 0);
        }
    }
    return lines;
}

std::vector<StockSale> GetStockSales(const Recaps& recaps, int years) {
    std::vector<StockSale> sales;
    for (int occasion = 1; occasion <= CountYears(recaps, years); ++occasion) {
        StockSale& sale = sales.emplace_back();
        const OccasionRecap* recap = FindYear(recaps, occasion);
        const PlayerRecap* winner = recap && recap->Stocks > 0 ? FindPlayer(recap, recap->StockAuctionWinner) : nullptr;
        if (winner) sale = {winner->PlayerID, winner->StockBid, recap->Stocks};
    }
    return sales;
}

Lines GetStocksHeld(std::span<const StockSale> sales, const Seats& seats) {
    Lines lines;
    for (const auto& seat : seats) {
        int held = 0;
        auto& line = lines.emplace_back();
        for (const StockSale& sale : sales) {
            if (sale.WinnerID == seat.PlayerID) held += sale.Stocks;
            line.push_back(static_cast<float>(held));
        }
    }
    return lines;
}

// Returns how much money each banknote in the chart stands for, so that the stack for the largest bid fits into the
// chart. `room` is the number of notes that fit.
int GetNoteValue(int largestBid, float room) {
    constexpr int Least = 100;
    if (largestBid < 1 || room < 1) return Least;
    const double magnitude = std::pow(10, std::floor(std::log10(largestBid)));
    return std::max(Least, static_cast<int>(std::ceil(magnitude * std::ceil(largestBid / magnitude) / room)));
}

int CountNotes(int bid, int noteValue) { return std::max(1, bid / noteValue + (bid % noteValue > 0 ? 1 : 0)); }

std::vector<std::vector<Purchases>> GetPurchases(const Recaps& recaps, const Seats& seats,
                                                 const Campaign::Campaign& definition) {
    std::vector<std::vector<Purchases>> years;
    for (int occasion = 1; occasion <= CountYears(recaps, definition.GetMaxOccasions()); ++occasion) {
        const OccasionRecap* recap = FindYear(recaps, occasion);
        auto& year = years.emplace_back();
        for (const auto& seat : seats) {
            Purchases& bought = year.emplace_back();
            const PlayerRecap* player = FindPlayer(recap, seat.PlayerID);
            if (!player) continue;
            for (const std::string& name : player->BoughtUpgrades) {
                const Campaign::CampaignUpgrade* upgrade = definition.FindUpgrade(name);
                if (!upgrade) continue;
                const bool isNew = std::ranges::find(bought.Upgrades, name) == bought.Upgrades.end();
                if (isNew) bought.Spent += upgrade->Price;
                bought.Upgrades.push_back(name);
            }
        }
    }
    return years;
}

std::vector<int> GetScale(float upper, int rows) {
    std::vector<int> scale;
    for (int i = 0; i < rows; ++i) {
        const float below = std::nearbyint(upper / static_cast<float>(std::max(1, rows - 1)) * static_cast<float>(i));
        scale.push_back(static_cast<int>(upper - below));
    }
    return scale;
}

std::string FormatShortMoney(int amount) {
    constexpr int Thousand = 1000;
    if (amount >= 10 * Thousand) return FormatMoney(amount / Thousand) + "k";
    if (amount >= Thousand) amount = static_cast<int>(std::nearbyint(static_cast<float>(amount) / 100)) * 100;
    return FormatMoney(amount);
}

std::vector<float> SpreadApart(const std::vector<float>& places, float gap, float low, float high) {
    std::vector<size_t> order(places.size());
    std::iota(order.begin(), order.end(), size_t{0});
    std::ranges::stable_sort(order, {}, [&](size_t i) { return places[i]; });
    std::vector<float> spread = places;
    float least = low;
    for (const size_t i : order) {
        spread[i] = std::max(spread[i], least);
        least = spread[i] + gap;
    }
    float most = high;
    for (auto i = order.rbegin(); i != order.rend(); ++i) {
        spread[*i] = std::min(spread[*i], most);
        most = spread[*i] - gap;
    }
    return spread;
}

}  // namespace Gushmere::Client
