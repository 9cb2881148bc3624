/*
 * Settles sealed bids in repeated passes over the players, poorest first. In each pass, a player
 * who holds no estate bids on the first wish that PlaceBid accepts, which may take the estate from
 * another player. That player then tries again, and the auction ends after a pass without a bid.
 */
#include "core/campaign/LandAuctionServer.hpp"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "core/campaign/LandAuction.hpp"

namespace Gushmere::Campaign {

LandAuctionServer::LandAuctionServer(LandAuctionConfig config, const std::vector<int32_t>& startOfOccasionBalances,
                                     std::vector<std::vector<DesiredBid>> estateBids)
    : desiredBids(std::move(estateBids)), config(std::move(config)), currentBids(desiredBids.size()) {
    if (startOfOccasionBalances.size() != desiredBids.size()) {
        throw std::invalid_argument("Every player needs a balance and a list of bids");
    }
    for (auto& bids : desiredBids) std::ranges::stable_sort(bids, {}, &DesiredBid::Priority);
    bidOrder.resize(desiredBids.size());
    std::iota(bidOrder.begin(), bidOrder.end(), size_t{0});
    // Balances are compared as floats, so 16777216 and 16777217 count as equal and the lower index
    // goes first.
    std::ranges::stable_sort(bidOrder, {},
                             [&](size_t player) { return static_cast<float>(startOfOccasionBalances[player]); });
}

const std::vector<std::optional<LandAuctionServer::Bid>>& LandAuctionServer::RunAuction() {
    bool placed = true;
    while (placed) {
        placed = false;
        // PlaceBid stands before the test of placed, so it still runs after another player has bid
        // in this pass.
        for (const size_t player : bidOrder) placed = (!currentBids[player] && PlaceBid(player)) || placed;
    }
    return currentBids;
}

bool LandAuctionServer::PlaceBid(size_t player) {
    for (const DesiredBid& wish : desiredBids[player]) {
        const auto holder =
            std::ranges::find_if(currentBids, [&](const auto& bid) { return bid && bid->EstateID == wish.EstateID; });
        int current = 0;
        if (holder != currentBids.end()) {
            current = (*holder)->CurrentBid;
            if (current >= wish.MaxBid) continue;
        }
        const int price = LandAuctionHelper::NextBidPrice(config, current);
        // NextBidPrice caps prices at INT32_MAX, where a new bid can no longer rise. Throwing
        // keeps two players from outbidding each other forever.
        if (price <= current) {
            throw std::logic_error("New bid $" + std::to_string(price) + " has to be higher than current bid $" +
                                   std::to_string(current));
        }
        if (holder != currentBids.end()) holder->reset();
        currentBids[player] = Bid{wish.EstateID, price};
        placedBids.push_back({player, wish, price});
        return true;
    }
    return false;
}

}  // namespace Gushmere::Campaign
