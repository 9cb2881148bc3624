#pragma once
#include "client/screens/land/LandOffers.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A line of the player's list for the land auction.
class LandAuctionOfferPriority : public Engine::Component {
public:
#define LAND_AUCTION_OFFER_PRIORITY_FIELDS(F)               \
    F(Engine::Child<Engine::Label>, priorityText, {})       \
    F(Engine::Child<Engine::Node>, offerRoot, {})           \
    F(Engine::Child<Engine::Label>, counter, {})            \
    F(Engine::Child<Engine::Button>, decreaseButton, {})    \
    F(Engine::Child<Engine::Button>, increaseButton, {})    \
    F(Engine::Child<Engine::Button>, removeOfferButton, {}) \
    F(Engine::Child<Engine::Node>, noOfferText, {})
    GUSHMERE_FIELDS(LAND_AUCTION_OFFER_PRIORITY_FIELDS)
#undef LAND_AUCTION_OFFER_PRIORITY_FIELDS

    void Show(const LandOffers& offers, size_t slot);
};

}  // namespace Gushmere::Client
