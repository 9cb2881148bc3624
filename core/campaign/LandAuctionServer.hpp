#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "base/Fields.hpp"
#include "core/campaign/CampaignSettings.hpp"

namespace Gushmere::Campaign {

// An entry in a player's sealed list of bids. Entries with lower priority numbers are tried first.
struct DesiredBid {
    GUSHMERE_MEMBERS((int32_t, EstateID), (int32_t, MaxBid), (int32_t, Priority))
};

// Resolves an auction with sealed lists of bids, as if all players had bid openly up to their limits, beginning with
// the poorest.
class LandAuctionServer {
public:
    struct Bid {
        int32_t EstateID;
        int32_t CurrentBid;
        friend bool operator==(const Bid&, const Bid&) = default;
    };

    // A bid that was made during the auction, whether or not it was outbid later. Player is the index in the
    // constructor's lists.
    struct PlacedBid {
        size_t Player;
        DesiredBid Wish;
        int32_t Price;
    };

    // Both lists contain one entry for each player, in the same order. The results identify players by their index in
    // these lists.
    LandAuctionServer(LandAuctionConfig config, const std::vector<int32_t>& startOfOccasionBalances,
                      std::vector<std::vector<DesiredBid>> estateBids);

    // Returns an entry for each player: the estate they won and its price. The entry is empty if all estates on the
    // player's list went to others.
    const std::vector<std::optional<Bid>>& RunAuction();
    const std::vector<PlacedBid>& GetBidHistory() const { return placedBids; }  // in chronological order

private:
    bool PlaceBid(size_t player);

    std::vector<std::vector<DesiredBid>> desiredBids;
    LandAuctionConfig config;
    std::vector<size_t> bidOrder;
    std::vector<std::optional<Bid>> currentBids;
    std::vector<PlacedBid> placedBids;
};

}  // namespace Gushmere::Campaign
