#pragma once
#include <vector>

#include "client/online/FrameCosmeticData.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/screens/land/LandAuctionOfferPriority.hpp"

namespace Gushmere::Client {

// Beside the mayor's map in an online campaign: nobody bids in turns there, everybody hands in a sealed list. The
// server divides the land when it has them all.
class LandAuctionMultiplayer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, offerContainer), (std::string, slotPrefab, "screens/map/offer"),
                     (Engine::Child<Engine::Button>, confirmButton), (Engine::Child<Engine::Label>, balanceText),
                     (Engine::Child<FrameCosmeticData>, currentFrame))  // whose purse it is

    void Start() override;

private:
    void ClickEstate(Campaign::Estate& estate);
    void Refresh();
    void Confirm();
    LandOffers offers;
    int occasion = 0;
    bool isSending = false;
    std::vector<Engine::Handle<LandAuctionOfferPriority>> slots;
    Engine::Handle<LandAuction> landAuction;
};

}  // namespace Gushmere::Client
