#include "core/campaign/CampaignSeat.hpp"

#include "core/campaign/StockAuction.hpp"
#include "core/campaign/StockAuctionVantrel.hpp"

namespace Gushmere::Campaign {

bool CampaignSeat::PlayOccasion() {
    if (data.IsEndGame()) {
        isStuck = data.GetStocks() <= 0;
        if (!isStuck) BuyStocks();
        return !isStuck;
    }
    if (data.ReadyToPlayDeepMode()) PlayDeepLevel();
    Pause();
    BuyLand();
    Pause();
    if (!isStuck && data.GetStocks() > 0) BuyStocks();
    if (isStuck) return false;
    Pause();
    Shop();
    Pause();
    PlayLevel();
    return true;
}

void CampaignSeat::Watch(StockAuction& auction, int limit) {
    auction.Start();
    while (!auction.Done()) {
        auction.DoTick();
        if (auction.CurrentPrice() <= limit) auction.MakePlayerBid();
    }
}

void CampaignSeat::Outbid(StockAuctionVantrel::StockAuctionVantrel& auction, int limit, bool givesUp) {
    constexpr float Moment = 0.25f;  // the simulated duration of a frame, in seconds
    auction.StartAuction();
    while (!auction.Finished() && !(givesUp && auction.Deadlocked())) {
        const int next = auction.LowestOffer();
        const bool leads = auction.CurrentHighestBidder() == &auction.ActivePlayer();
        if (!leads && next <= limit) auction.MakePlayerBid(next);
        auction.Update(Moment);
    }
}

}  // namespace Gushmere::Campaign
