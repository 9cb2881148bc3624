#pragma once
#include <vector>

#include "core/campaign/CampaignSettings.hpp"
#include "core/campaign/Estate.hpp"
#include "core/campaign/LandAuctionServer.hpp"

namespace Gushmere::Client {

// A player's sealed list for the land of a year: as many pieces as there are players, so that one is left for him
// whatever the others want. What he offers most for is what he wants most.
class LandOffers {
public:
    struct Slot {
        Campaign::Estate* Estate = nullptr;
        int Offer = 0;  // 0 while it is empty
    };

    LandOffers() = default;
    // The least offer is always allowed: nobody is locked out for want of money.
    LandOffers(const Campaign::LandAuctionConfig& config, int slots, int budget);

    const std::vector<Slot>& GetSlots() const { return slots; }  // the highest first, empty ones last
    bool Add(Campaign::Estate& estate);                          // false if it is there already, or no slot is free
    void Remove(size_t slot);
    bool CanRaise(size_t slot) const;
    bool CanLower(size_t slot) const;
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
