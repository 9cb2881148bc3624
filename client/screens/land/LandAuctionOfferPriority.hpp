#pragma once
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/screens/land/LandOffers.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// An entry of the player's list for the land auction.
class LandAuctionOfferPriority : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, priorityText), (Engine::Child<Engine::Node>, offerRoot),
                     (Engine::Child<MoneyCounterDisplay>, counter), (Engine::Child<Engine::Button>, decreaseButton),
                     (Engine::Child<Engine::Button>, increaseButton),
                     (Engine::Child<Engine::Button>, removeOfferButton), (Engine::Child<Engine::Node>, noOfferText))

    const Campaign::Estate* GetEstate() const { return estate; }
    void Show(const LandOffers& offers, size_t slot);

private:
    const Campaign::Estate* estate = nullptr;
};

}  // namespace Gushmere::Client
