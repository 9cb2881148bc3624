#pragma once
#include <memory>
#include <string>
#include <vector>

#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/screens/FlyingCoins.hpp"
#include "client/screens/stocks/DLCStockTenant.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "core/campaign/StockAuctionVantrel.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The share auction of the Vantrel campaign: tenants outbid each other until the mayor loses his patience.
class DLCStockExchange : public StockRoom {
public:
    static constexpr int TIMER_ONE_DOTS = 3, TIMER_TWO_DOTS = 4;

    GUSHMERE_MEMBERS(
        (Engine::Child<Engine::Button>, navButton),  // starts the auction, and leaves the screen afterwards
        (Engine::Handle<Engine::Label>, navButtonText), (Engine::Child<Engine::Node>, bidButtons),
        (Engine::Child<Engine::Button>, raiseButton), (Engine::Child<Engine::Button>, lowerButton),
        (Engine::Child<Engine::Button>, confirmButton), (Engine::Child<Engine::Button>, exitButton),
        (Engine::Child<Engine::Node>, bearEyes), (Engine::Child<Engine::Node>, leftTextObject),
        (Engine::Child<Engine::Node>, rightTextObject), (Engine::Child<Engine::Node>, bidTextObject),
        (Engine::Child<Engine::Label>, leftText), (Engine::Child<Engine::Label>, rightText),
        (Engine::Child<Engine::Label>, bidText), (Engine::Child<Engine::Label>, shareText),
        (Engine::Child<Engine::Label>, shareValueText), (Engine::Child<MoneyCounterDisplay>, bidCounterDisplay),
        (Engine::Child<Engine::ClipPlayer>, mayor), (std::string, gavelPrefab, "screens/stocks/mayors_gavel"),
        (Engine::Child<FlyingCoins>, papers),  // the animated shares
        (std::string, winnerPrefab, "screens/stocks/winner"),
        (std::string, tenantPrefab, "screens/stocks/vantrel_tenant"),
        (std::vector<Engine::Handle<Engine::Node>>, tenantSpots))  // in the order of the tenants

    enum class Patience { Waits, GoingOnce, GoingTwice };
    // Returns how patient the mayor still is, `roundTime` seconds after the last bid.
    static Patience GetPatience(const Campaign::StockAuctionVantrel::StockAuctionVantrelConfig& config,
                                float roundTime);
    static std::string GetTimerText(const Campaign::StockAuctionVantrel::StockAuctionVantrelConfig& config,
                                    float roundTime);

    void NavButtonPressed();
    void IncrementBid();
    void DecrementBid();
    void ConfirmBid() { auction->MakePlayerBid(currentPlayerBid); }
    void Leave() override;

    void Created() override;
    void Start() override;
    void Update() override;

private:
    using AuctionPlayer = Campaign::StockAuctionVantrel::StockAuctionVantrelPlayer;
    void AddTenants();
    void StartAuction();
    void Prepare(int bid);
    void UpdateButtons();
    void UpdateTimer();
    void LetMayorSpeak();
    void ShowStartingBid();
    void OnBidMade(const AuctionPlayer& bidder, int bid);
    void EndAuction(const AuctionPlayer& winner, int price);
    std::string GetEndLine(const std::string& tenant, bool hasWon) const;
    DLCStockTenant& GetFigureOf(const Campaign::TenantData& tenant);
    void Zoom(Engine::Node& panel, bool zoomIn);
    Engine::Routine Introduce();
    Engine::Routine HandOver(Engine::Handle<DLCStockTenant> winner);
    Engine::Routine Blink();

    struct Panel {
        Engine::Handle<Engine::Node> Node;
        float Target = 0, Scale = 0;
    };
    std::vector<Panel> panels;
    std::vector<Engine::Handle<DLCStockTenant>> tenants;
    std::unique_ptr<Campaign::StockAuctionVantrel::StockAuctionVantrel> auction;
    std::string previousHighestBidder;
    int currentPlayerBid = 0, startingBid = 0;
    Patience counted = Patience::Waits;  // the last stage that the mayor has announced
    Engine::VoiceId voice = 0;
    Engine::RoutineHandle intro, blink;
};

}  // namespace Gushmere::Client
