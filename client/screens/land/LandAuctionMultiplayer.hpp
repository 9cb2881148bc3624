#pragma once
#include <vector>

#include "client/screens/land/LandAuction.hpp"
#include "client/screens/land/LandAuctionOfferPriority.hpp"

namespace Gushmere::Client {

// Beside the mayor's map in an online campaign: nobody bids in turns there, everybody hands in a sealed list. The
// server divides the land when it has them all.
class LandAuctionMultiplayer : public Engine::Component {
public:
#define LAND_AUCTION_MULTIPLAYER_FIELDS(F)              \
    F(Engine::Child<Engine::Node>, offerContainer, {})  \
    F(std::string, slotPrefab, "screens/map/offer")     \
    F(Engine::Child<Engine::Button>, confirmButton, {}) \
    F(Engine::Child<Engine::Label>, balanceText, {})
    GUSHMERE_FIELDS(LAND_AUCTION_MULTIPLAYER_FIELDS)
#undef LAND_AUCTION_MULTIPLAYER_FIELDS

    void Start() override;

private:
    void ClickEstate(Campaign::Estate& estate);
    void Refresh();
    void Confirm();
    LandOffers offers;
    std::vector<Engine::Handle<LandAuctionOfferPriority>> slots;
    Engine::Handle<LandAuction> landAuction;
};

}  // namespace Gushmere::Client
