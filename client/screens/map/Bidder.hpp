#pragma once
#include <string>

#include "core/campaign/LandAuction.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

enum class BidType { STOCKEXCHANGE = 0, LANDAUCTION = 1 };

// The portrait of someone who takes part in an auction, with what he has and what he says about it.
class Bidder : public Engine::Component {
public:
#define BIDDER_FIELDS(F)                                                         \
    F(const Engine::Sprite*, goldenFrame, nullptr)                               \
    F(const Engine::Sprite*, defaultFrame, nullptr)                              \
    F(Engine::Child<Engine::Image>, frameImage, {})                              \
    F(Engine::Child<Engine::Image>, backGround, {})                              \
    F(Engine::Child<Engine::Image>, topFrame, {})                                \
    F(Engine::Child<Engine::Image>, speechBubble, {})                            \
    F(Engine::Child<Engine::Label>, speechText, {})                              \
    F(Engine::Child<Engine::Label>, nameText, {})                                \
    F(Engine::Child<Engine::Label>, money, {})                                   \
    F(Engine::Child<Engine::Image>, bid, {}) /* in his colour, round `shares` */ \
    F(Engine::Child<Engine::Label>, shares, {})                                  \
    F(Engine::Child<Engine::Node>, frame, {}) /* grows with his turn */          \
    F(Engine::Child<Engine::Node>, arrow, {})                                    \
    F(bool, isWaterMap, false)
    GUSHMERE_FIELDS(BIDDER_FIELDS)
#undef BIDDER_FIELDS

    void Setup(const Campaign::TenantData& who, bool isPlayer, BidType type);
    void SetIntroductionTexts();
    void SetAuctionTexts(const Campaign::LandAuctionBidEventArgs& bid);
    void SetOutbid();
    void SetExchangeTexts(const Campaign::TenantData* winner);
    void UpdateMoney();
    void Pay(int price) { targetMoney -= price; }  // whatever else he has spent meanwhile
    void ShowShares(const std::string& text);      // or what he bids
    void Say(const std::string& text);             // nothing takes the bubble away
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
