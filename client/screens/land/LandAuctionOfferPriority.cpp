#include "client/screens/land/LandAuctionOfferPriority.hpp"

#include <utility>

#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LandAuctionOfferPriority);

void LandAuctionOfferPriority::Show(const LandOffers& offers, size_t slot) {
    const LandOffers::Slot& shown = offers.GetSlots().at(slot);
    priorityText->Text = std::to_string(slot + 1);
    offerRoot->SetActive(shown.Estate != nullptr);
    noOfferText->SetActive(!shown.Estate);
    counter->DisplayValue(static_cast<float>(shown.Offer), std::exchange(estate, shown.Estate) != shown.Estate);
    increaseButton->Interactable = offers.CanRaise(slot);
    decreaseButton->Interactable = offers.CanLower(slot);
}

}  // namespace Gushmere::Client
