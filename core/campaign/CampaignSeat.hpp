#pragma once
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Campaign {

class StockAuction;
namespace StockAuctionVantrel {
class StockAuctionVantrel;
}

// Drives the human player's side of a campaign for tools, balancing and tests. This class knows what a year consists of
// and in which order; derived classes make the decisions.
class CampaignSeat {
public:
    virtual ~CampaignSeat() = default;

protected:
    explicit CampaignSeat(CampaignData played) : data(std::move(played)) {}

    // Plays one year, or one round of the end game. Returns false if the campaign can't go on.
    bool PlayOccasion();

    // Each of the following functions makes one kind of decision, and is only called in years in which this decision is
    // due.
    virtual void PlayDeepLevel() = 0;
    virtual void BuyLand() = 0;
    virtual void BuyStocks() = 0;
    virtual void Shop() = 0;
    virtual void PlayLevel() = 0;
    virtual void Pause() {}  // called between two steps, wherever a player could save

    // Bids in an auction with a falling price as soon as the price is at most `limit`.
    static void Watch(StockAuction& auction, int limit);
    // Bids up to `limit`. If nobody has made a bid for a long time, waits for the price to fall or, if `givesUp` is
    // set, ends the auction.
    static void Outbid(StockAuctionVantrel::StockAuctionVantrel& auction, int limit, bool givesUp = false);

    TenantData& Me() { return data.ActivePlayer(); }
    const TenantData& Me() const { return data.ActivePlayer(); }

    CampaignData data;
    bool isStuck = false;  // true if the campaign can't continue
};

}  // namespace Gushmere::Campaign
