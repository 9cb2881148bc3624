#include "core/multiplayer/OccasionRecap.hpp"

#include <algorithm>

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

const Models::PlayerRecap* Models::OccasionRecap::FindPlayer(int playerID) const {
    const auto found = std::ranges::find(PlayerRecaps, playerID, &PlayerRecap::PlayerID);
    return found == PlayerRecaps.end() ? nullptr : &*found;
}

const Models::PlayerRecap* Models::OccasionRecap::GetPlayerRecapByUserID(int userID) const {
    const auto found = std::ranges::find(PlayerRecaps, userID, &PlayerRecap::UserID);
    return found == PlayerRecaps.end() ? nullptr : &*found;
}

}  // namespace Gushmere
