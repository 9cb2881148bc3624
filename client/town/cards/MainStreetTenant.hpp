#pragma once
#include <optional>
#include <string>
#include <utility>

#include "client/online/FrameCosmeticData.hpp"
#include "client/town/cards/InventionScroll.hpp"
#include "client/town/cards/MultiplayerTenantStatus.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Client {

// One tenant's card: who he is and what he has. Money runs to its new amount. What he bought costs him nothing here
// before his scroll has shown it.
class MainStreetTenant : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, card), (Engine::Child<Engine::Image>, backGround),
                     (Engine::Child<Engine::Image>, frameImage),
                     (Engine::Child<FrameCosmeticData>, framed),  // over these two, of who has chosen a frame
                     (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Label>, money), (Engine::Child<Engine::Node>, stockRoot),
                     (Engine::Child<Engine::Label>, stocks), (Engine::Child<Engine::Node>, diamondImg),
                     (Engine::Child<Engine::Label>, diamondText), (Engine::Child<Engine::Node>, dynamiteImg),
                     (Engine::Child<Engine::Label>, dynamiteText), (Engine::Child<InventionScroll>, scroll),
                     (Engine::Child<MultiplayerTenantStatus>, status),  // online, of rivals
                     (const Engine::Sprite*, goldenFrame), (const Engine::Sprite*, defaultFrame),
                     (const Engine::Sprite*, greyedOutFrame))

    static constexpr float MONEY_LERP_DURATION = 1.5f, MONEY_LERP_POW = 0.3f;

    void Setup(int index);
    void TakeAlong(int amount) { taken = amount; }
    void Await(int amount) { awaited += amount; }  // on its way to the card: counts when it is there
    void Receive(int amount);
    void ShowInventions() { scroll->ShowInventions(GetTenant().OwnedUpgrades); }
    const Campaign::TenantData& GetTenant() const;
    void Update() override;

private:
    int GetUnseenPrices() const;
    void RunMoney();
    void ShowPossessions();
    void ShowSeat();
    void ShowPortrait(int userID);
    void GreyOutPortrait();
    void Beat();
    std::optional<std::pair<int, std::string>> shown;  // whose look the card has: user and tenant
    int tenant = 0, taken = 0, awaited = 0;
    float displayedMoney = 0, lastDisplayedMoney = 0, targetMoney = 0;
    double lastMoneyChange = 0, lastBeat = -1;
};

}  // namespace Gushmere::Client
