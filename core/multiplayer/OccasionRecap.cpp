#include "core/multiplayer/OccasionRecap.hpp"

#include <algorithm>

#include "core/campaign/SaloonOffer.hpp"

namespace Gushmere {

namespace Models = Multiplayer::Models;

GUSHMERE_STORED_LAYOUT(Models::CampaignLandAuctionOffer, CampaignPlayerID, Offer, Priority, EstateIndex)

GUSHMERE_STORED_LAYOUT(Models::SaloonOffer, DefinitionName, ID, Group, PriceVariationRaw, ModifierVariationsRaw)

template <>
struct Stored::Layout<Models::PlayerRecap> {
    template <class Self, class Field>
    static void Visit(Self& recap, Field&& field) {
        field(1, recap.Occasion);
        field(1, recap.UserID);
        field(1, recap.PlayerID);
        field(1, recap.OldBalance);
        field(1, recap.NewBalance);
        field(1, recap.LandAuctionBalance);
        field(2, recap.WinningLandAuctionBid);
        field(1, recap.BoughtUpgrades);
        field(1, recap.StockBid);
        field(1, recap.LandAuctionOffers);
        field(1, recap.LoanUnits);
        field(1, recap.BoughtEstateIndex);
        field(1, recap.Profit);
        field(1, recap.EarnedBadge);
        field(4, recap.TakenSaloonOffers);
        field(5, recap.LeaseRefund.Value);
    }
};

template <>
struct Stored::Layout<Models::OccasionRecap> {
    static constexpr int Newest = 5;
    static constexpr const char* Name = "OccasionRecap";

    template <class Self, class Field>
    static void Visit(Self& recap, Field&& field) {
        field(1, recap.CampaignID);
        field(1, recap.Occasion);
        field(1, recap.Stocks);
        field(1, recap.PlayerMoney);
        field(3, recap.StockAuctionWinner);
        field(1, recap.PlayerRecaps);
        field(4, recap.SaloonOffers);
        field(5, recap.LandAuctionCourse.Value);
    }
};

template struct Stored::Form<Models::OccasionRecap>;
template struct Stored::Form<Models::PlayerRecap>;
template struct Stored::Form<Models::SaloonOffer>;
template struct Stored::Form<Models::CampaignLandAuctionOffer>;

Models::SaloonOffer Models::SaloonOffer::FromOffer(const Campaign::SaloonOffer& offer) {
    SaloonOffer message{offer.ID, offer.PriceVariation.m_rawValue, offer.Group, {}, offer.DefinitionName};
    for (const Fix32 variation : offer.ModifierVariations) {
        message.ModifierVariationsRaw.push_back(variation.m_rawValue);
    }
    return message;
}

std::vector<Models::SaloonOffer> Models::SaloonOffer::FromOffers(std::span<const Campaign::SaloonOffer> offers) {
    std::vector<SaloonOffer> messages;
    std::ranges::transform(offers, std::back_inserter(messages), FromOffer);
    return messages;
}

Campaign::SaloonOffer Models::SaloonOffer::ToOffer(const Campaign::SaloonOfferDefinition& definition,
                                                   int areaIndex) const {
    std::vector<Fix32> variations;
    std::ranges::transform(ModifierVariationsRaw, std::back_inserter(variations), Fix32::FromRaw);
    return {ID, definition, areaIndex, Group, Fix32::FromRaw(PriceVariationRaw), std::move(variations)};
}

const Models::PlayerRecap* Models::OccasionRecap::FindPlayer(int playerID) const {
    const auto found = std::ranges::find(PlayerRecaps, playerID, &PlayerRecap::PlayerID);
    return found == PlayerRecaps.end() ? nullptr : &*found;
}

const Models::PlayerRecap* Models::OccasionRecap::GetPlayerRecapByUserID(int userID) const {
    const auto found = std::ranges::find(PlayerRecaps, userID, &PlayerRecap::UserID);
    return found == PlayerRecaps.end() ? nullptr : &*found;
}

}  // namespace Gushmere
