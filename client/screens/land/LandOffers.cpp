#include "client/screens/land/LandOffers.hpp"

#include <algorithm>
#include <functional>

#include "core/campaign/LandAuction.hpp"

namespace Gushmere::Client {

using namespace Campaign::LandAuctionHelper;

LandOffers::LandOffers(const Campaign::LandAuctionConfig& config, int slots, int budget)
    : config(config), slots(static_cast<size_t>(slots)), budget(budget) {}

bool LandOffers::Contains(const Campaign::Estate& estate) const {
    return std::ranges::find(slots, &estate, &Slot::Estate) != slots.end();
}

bool LandOffers::Add(Campaign::Estate& estate) {
    if (Contains(estate)) return false;
    const auto free = std::ranges::find(slots, nullptr, &Slot::Estate);
    if (free == slots.end()) return false;
    *free = {&estate, config.BidStart};
    return true;
}

void LandOffers::Remove(size_t slot) {
    slots.at(slot) = {};
    Sort();
}

bool LandOffers::CanRaise(size_t slot) const {
    return slots.at(slot).Estate && NextBidPrice(config, slots[slot].Offer) <= budget;
}

void LandOffers::Raise(size_t slot) {
    if (!CanRaise(slot)) return;
    slots[slot].Offer = NextBidPrice(config, slots[slot].Offer);
    Sort();
}

void LandOffers::Lower(size_t slot) {
    if (!CanLower(slot)) return;
    slots[slot].Offer = PreviousBidPrice(config, slots[slot].Offer);
    Sort();
}

bool LandOffers::IsComplete() const { return std::ranges::find(slots, nullptr, &Slot::Estate) == slots.end(); }

std::vector<Campaign::DesiredBid> LandOffers::GetBids() const {
    std::vector<Campaign::DesiredBid> bids;
    for (const Slot& slot : slots) {
        if (slot.Estate) bids.push_back({slot.Estate->ID, slot.Offer, static_cast<int>(bids.size()) + 1});
    }
    return bids;
}

void LandOffers::Sort() { std::ranges::stable_sort(slots, std::greater{}, &Slot::Offer); }

}  // namespace Gushmere::Client
