#pragma once
#include <vector>

#include "client/screens/stocks/StockOfferInput.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "client/screens/stocks/TenantStockBidUI.hpp"
#include "core/campaign/StockAuction.hpp"

namespace Gushmere::Client {

// The share auction with sealed offers: all are opened at once, and the highest bidder pays.
class StockExchangeBlind : public StockRoom {
public:
    GUSHMERE_MEMBERS((Engine::Child<StockOfferInput>, offer), (Engine::Child<Engine::Label>, stockText),
                     (Engine::Child<Engine::Button>, leaveButton),
                     (Engine::Child<Engine::Node>, rivals),  // the parent of the letters with the rivals' bids
                     (std::string, rivalPrefab, "screens/stocks/rival_letter"),
                     (Engine::Child<Engine::Node>, resultObject), (Engine::Child<StockBids>, tenantStocksParent),
                     (Engine::Child<Engine::Button>, closeButton))

    void Leave() override;
    void Created() override;

private:
    void ShowRivals();
    void SubmitOffer(int offer);
    Engine::Routine Send();
    void ShowRecap(const Campaign::StockAuctionBlind& auction, int stocks,
                   const std::vector<const Campaign::TenantData*>& bidders);

    const Campaign::TenantData* winner = nullptr;
};

}  // namespace Gushmere::Client
