#pragma once
#include <optional>
#include <string>
#include <utility>

#include "client/online/FrameCosmeticData.hpp"
#include "client/town/OnlineSeats.hpp"
#include "client/town/cards/InventionScroll.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Client {

// Shows on a rival's card what the rival still has to do in this year of an online campaign.
class MultiplayerTenantStatus : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, loadingAnim), (Engine::Child<Engine::Node>, landAuctionRequired),
                     (Engine::Child<Engine::Node>, stockAuctionRequired), (Engine::Child<Engine::Node>, playingLevel),
                     (Engine::Child<Engine::Node>, finished), (Engine::Child<Engine::Node>, botIndicator))

    size_t seat = 0;  // the tenant's index

    bool IsKnown() const;  // whether the server has described this seat
    void Update() override { UpdateStatusIcons(); }
    void UpdateStatusIcons();

private:
    bool isMissed = false;  // whether the player's missing status was already logged
};

// A tenant's card with their name and possessions. Changes of money are animated. The price of a rival's purchase is
// only subtracted after the purchase was shown on the scroll.
class MainStreetTenant : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, card), (Engine::Child<Engine::Image>, backGround),
                     (Engine::Child<Engine::Image>, frameImage),
                     // framed: the user's chosen frame, which covers backGround and frameImage
                     (Engine::Child<FrameCosmeticData>, framed), (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Label>, money), (Engine::Child<Engine::Node>, stockRoot),
                     (Engine::Child<Engine::Label>, stocks), (Engine::Child<Engine::Node>, diamondImg),
                     (Engine::Child<Engine::Label>, diamondText), (Engine::Child<Engine::Node>, dynamiteImg),
                     (Engine::Child<Engine::Label>, dynamiteText), (Engine::Child<InventionScroll>, scroll),
                     (Engine::Child<MultiplayerTenantStatus>, status),  // only visible for rivals in online campaigns
                     (const Engine::Sprite*, goldenFrame), (const Engine::Sprite*, defaultFrame),
                     (const Engine::Sprite*, greyedOutFrame))

    static constexpr float MONEY_LERP_DURATION = 1.5f, MONEY_LERP_POW = 0.3f;

    void Setup(int index);
    void SetTakenMoney(int amount) { taken = amount; }
    // Records that coins worth this amount are flying to the card. They are added to the money when they arrive.
    void AddFlyingMoney(int amount) { awaited += amount; }
    void Receive(int amount);
    void ShowInventions() { scroll->ShowInventions(GetTenant().OwnedUpgrades); }
    const Campaign::TenantData& GetTenant() const;
    void Update() override;

private:
    int GetUnseenPrices() const;
    void AnimateMoney();
    void ShowPossessions();
    void ShowSeat();
    void ExplainCard();
    void ShowPortrait(int userID);
    void GreyOutPortrait();
    void Beat();
    std::optional<std::pair<int, std::string>> shown;  // the user and the tenant whose look is currently shown
    int tenant = 0, taken = 0, awaited = 0;
    float displayedMoney = 0, lastDisplayedMoney = 0, targetMoney = 0;
    double lastMoneyChange = 0, lastBeat = -1;
};

}  // namespace Gushmere::Client
