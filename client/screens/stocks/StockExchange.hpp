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

// A share auction with a falling price, shown by the town's clock. The first tenant who accepts the price gets the
// shares.
class StockExchange : public StockRoom {
public:
    GUSHMERE_MEMBERS((std::vector<Engine::Handle<Engine::Node>>, bidderRoots),  // positions for the bidders' portraits
                     (std::string, bidderPrefab, "screens/map/bidder"),
                     (Engine::Child<Engine::Node>, tokenRoot),  // the parent of the tokens; as wide as the dial
                     (std::string, tokenPrefab, "screens/stocks/token"), (float, tokenWidth, 84),
                     (Engine::Child<Engine::Node>, handle),  // points to the right at an angle of 0
                     (Engine::Child<Engine::Image>, darkener), (Engine::Child<Engine::Button>, playerButton),
                     (Engine::Handle<Engine::Label>, buttonText), (Engine::Child<Engine::Button>, exitButton),
                     (Engine::Child<Engine::Label>, threeQuartersText), (Engine::Child<Engine::Label>, halfText),
                     (Engine::Child<Engine::Label>, oneQuarterText), (Engine::Child<Engine::Label>, sharesText),
                     (Engine::Child<Engine::Label>, moneyDisplay),
                     (std::vector<Engine::Handle<Engine::Node>>, cogs),  // cogs that turn back and forth
                     (Engine::Child<Engine::ClipPlayer>, gavel),
                     (Engine::Child<FlyingCoins>, bundles),  // the animated money and shares
                     (Engine::Child<FlyingCoins>, papers), (std::string, winnerPrefab, "screens/stocks/winner"),
                     (Engine::Child<AuctionScroll>, scroll))

    // Returns the angle for a price, in degrees anticlockwise from the right. The full price is at the top, and the
    // price falls clockwise.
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
    std::string DescribeNextBidder() const;
    Engine::Routine HandOver(Engine::Handle<Bidder> winner, int price);
    void StopClock();

    std::unique_ptr<Campaign::StockAuction> auction;
    std::vector<Engine::Handle<StockExchangeToken>> tokens;
    std::vector<Engine::Handle<Bidder>> bidders;
    Engine::VoiceId clockSound = 0;
};

}  // namespace Gushmere::Client
