#include <algorithm>
#include <vector>

#include "client/campaign/TenantNames.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/screens/stocks/StockOfferInput.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "client/screens/stocks/TenantStockBidUI.hpp"
#include "core/campaign/StockAuction.hpp"
#include "engine/scene/ComponentTypes.hpp"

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

    void Created() override {
        const std::string stocks = std::to_string(Data().GetStocks());
        stockText->Text = Localization::GetString("blind_auction_stock_amount", {"stocks", stocks});
        offer->SetMaxOffer(StockOffer::GetMaxOffer(Data()));
        Listen(offer->Submitted, [this](auto&, int bid) { SubmitOffer(bid); });
        Listen(leaveButton->Clicked, [this] { Close(); });
        Listen(closeButton->Clicked, [this] { Close(); });
        Listen(tenantStocksParent->Finished, [this] {
            closeButton->GetNode().SetActive(true);
            PlaySound(*this, "auction/closed");
            AnimateWinner(*winner, HammerSeconds);
        });
        ShowRivals();
        resultObject->SetActive(false);
        closeButton->GetNode().SetActive(false);
        BeginSale();
        if (Player().Away) SubmitOffer(0);  // a player who was knocked out can't bid, and only watches
    }

private:
    static constexpr float HammerSeconds = 1;  // until the hammer has fallen three times

    void ShowRivals() {
        for (const Campaign::TenantData& tenant : Data().Tenants) {
            const TenantMap* look = TenantMapping::Get().Find(tenant.Name);
            if (tenant.Away || &tenant == &Player() || !look) continue;
            rivals->AddTemplate(rivalPrefab).Find<Engine::Image>("token")->Picture = look->tokenSprite;
        }
    }

    void SubmitOffer(int bid) {
        offer->Lock();
        // Stores the bidders and the number of shares before the auction, because its result may end the round and
        // knock out a tenant.
        std::vector<const Campaign::TenantData*> bidders;
        for (const Campaign::TenantData& tenant : Data().Tenants) {
            if (!tenant.Away) bidders.push_back(&tenant);
        }
        const int stocks = Data().GetStocks();
        Campaign::StockAuctionBlind auction(Data(), static_cast<uint64_t>(GetSeed()));
        auction.MakePlayerBid(bid);
        RecordSale();
        ShowRecap(auction, stocks, bidders);
        StartRoutine(Send());
    }

    // Adds the player's sealed bid to those of the rivals, then opens all of them.
    Engine::Routine Send() {
        Engine::Routine letter = offer->Send();
        co_await letter;
        offer->GetNode().SetActive(false);
        rivals->SetActive(false);
        resultObject->SetActive(true);
        PlaySound(*this, "interface/slide_in");
    }

    void ShowRecap(const Campaign::StockAuctionBlind& auction, int stocks,
                   const std::vector<const Campaign::TenantData*>& bidders) {
        leaveButton->GetNode().SetActive(false);
        winner = &auction.GetWinner();
        int secondPlace = -1;
        for (const Campaign::TenantData* tenant : bidders) {
            if (tenant != winner) secondPlace = std::max(secondPlace, auction.GetOffer(*tenant));
        }
        for (const Campaign::TenantData* tenant : bidders) {
            tenantStocksParent->Add({.DisplayName = GetCardName(tenant->Name, tenant == &Player()),
                                     .Look = TenantMapping::Get().Find(tenant->Name),
                                     .Bid = auction.GetOffer(*tenant),
                                     .IsWinner = tenant == winner,
                                     .SecondPlaceBid = secondPlace,
                                     .Stocks = stocks});
        }
    }

    const Campaign::TenantData* winner = nullptr;
};
ENGINE_COMPONENT(StockExchangeBlind);

}  // namespace Gushmere::Client
