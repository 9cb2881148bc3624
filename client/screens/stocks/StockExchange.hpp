#pragma once
#include <memory>
#include <string>
#include <vector>

#include "client/foundation/widgets/AuctionScroll.hpp"
#include "client/screens/FlyingCoins.hpp"
#include "client/screens/map/Bidder.hpp"
#include "client/screens/stocks/StockExchangeToken.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "core/campaign/StockAuction.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The town's great clock: its hand falls, and the price of the stocks with it, until somebody calls out.
class StockExchange : public StockRoom {
public:
#define STOCK_EXCHANGE_FIELDS(F)                                                       \
    F(std::vector<Engine::Handle<Engine::Node>>, bidderRoots, {}) /* taken in turns */ \
    F(std::string, bidderPrefab, "screens/map/bidder")                                 \
    F(Engine::Child<Engine::Node>, tokenRoot, {}) /* as wide as the dial's rim */      \
    F(std::string, tokenPrefab, "screens/stocks/token")                                \
    F(float, tokenWidth, 84)                                                           \
    F(Engine::Child<Engine::Node>, handle, {}) /* points right at an angle of 0 */     \
    F(Engine::Child<Engine::Image>, darkener, {})                                      \
    F(Engine::Child<Engine::Button>, playerButton, {})                                 \
    F(Engine::Handle<Engine::Label>, buttonText, {})                                   \
    F(Engine::Child<Engine::Button>, exitButton, {})                                   \
    F(Engine::Child<Engine::Label>, threeQuartersText, {})                             \
    F(Engine::Child<Engine::Label>, halfText, {})                                      \
    F(Engine::Child<Engine::Label>, oneQuarterText, {})                                \
    F(Engine::Child<Engine::Label>, sharesText, {})                                    \
    F(Engine::Child<Engine::Label>, moneyDisplay, {})                                  \
    F(std::vector<Engine::Handle<Engine::Node>>, cogs, {}) /* they turn to and fro */  \
    F(Engine::Child<Engine::ClipPlayer>, gavel, {})                                    \
    F(Engine::Child<FlyingCoins>, bundles, {}) /* what is paid, and for what */        \
    F(Engine::Child<FlyingCoins>, papers, {})                                          \
    F(std::string, winnerPrefab, "screens/stocks/winner")                              \
    F(Engine::Child<AuctionScroll>, scroll, {})
    GUSHMERE_FIELDS(STOCK_EXCHANGE_FIELDS)
#undef STOCK_EXCHANGE_FIELDS

    // Degrees, anticlockwise from the right: the full price is at the top, and falls clockwise to the top again.
    static float GetAngleOnBoard(int price, int startingPrice);

    void PlayerButton();
    void HelpPressed();
    void Leave() override;

    void Created() override;
    void FixedStep() override;
    void Destroyed() override { StopClock(); }

private:
    void CreateAuction();
    void AddTenant(const Campaign::TenantData& tenant);
    void PlaceTokens();
    void ShowPrice();
    void ShowMessage(const std::string& text);
    void OnStarted();
    void OnStopped(Campaign::TenantData& winner);
    Engine::Routine HandOver(Engine::Handle<Bidder> winner, int price);
    void StopClock();

    std::unique_ptr<Campaign::StockAuction> auction;
    std::vector<Engine::Handle<StockExchangeToken>> tokens;
    std::vector<Engine::Handle<Bidder>> bidders;
    Engine::VoiceId clockSound = 0;
};

}  // namespace Gushmere::Client
