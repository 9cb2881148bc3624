#pragma once
#include <vector>

#include "core/campaign/CampaignSettings.hpp"
#include "core/campaign/Estate.hpp"
#include "core/campaign/LandAuctionServer.hpp"

namespace Gushmere::Client {

// The player's sealed bids for land. There is one bid for each player in the game, so that the player gets an estate
// even if rivals win all the others. Estates with higher bids have priority.
class LandOffers {
public:
    struct Slot {
        Campaign::Estate* Estate = nullptr;
        int Offer = 0;  // the bid; 0 if there is none
    };

    LandOffers() = default;
    // Creates the offers of a player with this budget. The lowest bid is always allowed, even if the player has less
    // money.
    LandOffers(const Campaign::LandAuctionConfig& config, int slots, int budget);

    // Returns the slots, sorted by bid in descending order, with empty ones at the end.
    const std::vector<Slot>& GetSlots() const { return slots; }
    bool Contains(const Campaign::Estate& estate) const;
    bool Add(Campaign::Estate& estate);  // returns false if the estate is already in the list, or the list is full
    void Remove(size_t slot);
    bool CanRaise(size_t slot) const;
    bool CanLower(size_t slot) const { return slots.at(slot).Offer > config.BidStart; }
    void Raise(size_t slot);
    void Lower(size_t slot);
    bool IsComplete() const;
    std::vector<Campaign::DesiredBid> GetBids() const;

private:
    void Sort();
    Campaign::LandAuctionConfig config;
    std::vector<Slot> slots;
    int budget = 0;
};

}  // namespace Gushmere::Client
