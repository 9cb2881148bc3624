#include <algorithm>

#include "client/town/offers/BuildingOffers.hpp"

namespace Gushmere::Client {

// Returns whether a trader buys an artefact of which the player has several copies.
bool Underground::WantsAttention(const TownState& town) const {
    const auto& owned = town.Player().Artifacts;
    return std::ranges::any_of(town.Data.ArtifactMarketOffers, [&](const Campaign::ArtifactMarketOffer& offer) {
        const auto found = owned.find(offer.ArtifactName);
        return offer.Type == Campaign::ArtifactOfferType::Buy && !offer.Taken && found != owned.end() &&
               found->second > 1;
    });
}

}  // namespace Gushmere::Client
