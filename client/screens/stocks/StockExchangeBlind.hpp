#pragma once
#include <vector>

#include "client/screens/stocks/StockOfferInput.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "client/screens/stocks/TenantStockBidUI.hpp"
#include "core/campaign/StockAuction.hpp"

namespace Gushmere::Client {

// Everybody hands in one sealed offer for the stocks; the envelopes are opened at once, and the highest pays.
class StockExchangeBlind : public StockRoom {
public:
#define STOCK_EXCHANGE_BLIND_FIELDS(F)                             \
    F(Engine::Child<StockOfferInput>, offer, {})                   \
    F(Engine::Child<Engine::Label>, stockText, {})                 \
    F(Engine::Child<Engine::Button>, leaveButton, {})              \
    F(Engine::Child<Engine::Node>, rivals, {}) /* their letters */ \
    F(std::string, rivalPrefab, "screens/stocks/rival_letter")     \
    F(Engine::Child<Engine::Node>, resultObject, {})               \
    F(Engine::Child<StockBids>, tenantStocksParent, {})            \
    F(Engine::Child<Engine::Button>, closeButton, {})
    GUSHMERE_FIELDS(STOCK_EXCHANGE_BLIND_FIELDS)
#undef STOCK_EXCHANGE_BLIND_FIELDS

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
