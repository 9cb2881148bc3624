#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "base/Fields.hpp"
#include "core/campaign/CampaignSettings.hpp"

namespace Gushmere::Campaign {

// clang-format off
#define GUSHMERE_DESIRED_BID_FIELDS(F) \
    F(int32_t, EstateID, 0) \
    F(int32_t, MaxBid, 0) \
    F(int32_t, Priority, 0)
// clang-format on

// A line of a player's sealed list; lower priorities are tried first.
struct DesiredBid {
    GUSHMERE_FIELDS(GUSHMERE_DESIRED_BID_FIELDS)
};

// Resolves sealed lists as if everyone had bid in the open, up to his maxima, the poorest first.
class LandAuctionServer {
public:
    struct Bid {
        int32_t EstateID;
        int32_t CurrentBid;
        friend bool operator==(const Bid&, const Bid&) = default;
    };

    // One that was made on the way, whether it was outbid later or not. Player is an index as below.
    struct MadeBid {
        size_t Player;
        DesiredBid Wish;
        int32_t Price;
    };

    // Players are known by their index in both lists.
    LandAuctionServer(LandAuctionConfig config, const std::vector<int32_t>& startOfOccasionBalances,
                      std::vector<std::vector<DesiredBid>> estateBids);

    // One entry a player: what he won and pays. Empty for a player whose every wish went to others.
    const std::vector<std::optional<Bid>>& RunAuction();
    const std::vector<MadeBid>& GetMadeBids() const { return madeBids; }  // as they followed each other

private:
    bool PlaceBid(size_t player);

    std::vector<std::vector<DesiredBid>> desiredBids;
    LandAuctionConfig config;
    std::vector<size_t> bidOrder;
    std::vector<std::optional<Bid>> currentBids;
    std::vector<MadeBid> madeBids;
};

}  // namespace Gushmere::Campaign
