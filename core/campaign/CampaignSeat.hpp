#pragma once
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Campaign {

class StockAuction;
namespace StockAuctionVantrel {
class StockAuctionVantrel;
}

// Somebody in the human's seat of a campaign that no human plays, for tools, balance and tests. What a year holds, and
// in which order, stands here; what he does about it is his own.
class CampaignSeat {
public:
    virtual ~CampaignSeat() = default;

protected:
    explicit CampaignSeat(CampaignData played) : data(std::move(played)) {}

    // A year, or a round of the end game. False where he can't go on.
    bool PlayOccasion();

    virtual void PlayDeepLevel() = 0;  // each of these only where it is due
    virtual void BuyLand() = 0;
    virtual void BuyStocks() = 0;
    virtual void Shop() = 0;
    virtual void PlayLevel() = 0;
    virtual void Pause() {}  // between two of them, where a player could save

    // He stops the clock, or outbids whoever leads, as long as it costs no more than this.
    static void Watch(StockAuction& auction, int limit);
    // Where nobody bids for long, the price falls; or he gives up.
    static void Outbid(StockAuctionVantrel::StockAuctionVantrel& auction, int limit, bool givesUp = false);

    TenantData& Me() { return data.ActivePlayer(); }
    const TenantData& Me() const { return data.ActivePlayer(); }

    CampaignData data;
    bool isStuck = false;  // no land, no money for any, or nobody who bids
};

}  // namespace Gushmere::Campaign
