#pragma once
#include <string>

#include "core/campaign/LandAuction.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

enum class BidType { STOCKEXCHANGE = 0, LANDAUCTION = 1 };

// The portrait of a tenant in an auction, with their money, shares and messages.
class Bidder : public Engine::Component {
public:
    GUSHMERE_MEMBERS((const Engine::Sprite*, goldenFrame), (const Engine::Sprite*, defaultFrame),
                     (Engine::Child<Engine::Image>, frameImage), (Engine::Child<Engine::Image>, backGround),
                     (Engine::Child<Engine::Image>, topFrame), (Engine::Child<Engine::Image>, speechBubble),
                     (Engine::Child<Engine::Label>, speechText), (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Label>, money),
                     (Engine::Child<Engine::Image>, bid),  // the picture around `shares`, in the tenant's colour
                     (Engine::Child<Engine::Label>, shares),
                     (Engine::Child<Engine::Node>, frame),  // larger during the tenant's turn
                     (Engine::Child<Engine::Node>, arrow), (bool, isWaterMap))

    void Setup(const Campaign::TenantData& who, bool isPlayer, BidType type);
    void SetIntroductionTexts();
    void SetAuctionTexts(const Campaign::LandAuctionBidEventArgs& bid);
    void SetOutbid();
    void SetExchangeTexts(const Campaign::TenantData* winner);
    // Updates the money. The displayed amount changes gradually, so that the player notices the payment.
    void UpdateMoney() { targetMoney = tenant->Money(); }
    void Pay(int price) { targetMoney -= price; }  // lowers the displayed money by this price
    void ShowAmount(const std::string& text);      // shows the number of shares, or a bid
    void Say(const std::string& text);             // shows the text in a speech bubble, which stays visible
    void SetTurn(bool isHis);
    const Campaign::TenantData* GetTenant() const { return tenant; }

    void Update() override;

private:
    const Campaign::TenantData* tenant = nullptr;
    bool hasTurn = false;
    float shownMoney = 0;
    int targetMoney = 0;
};

}  // namespace Gushmere::Client
