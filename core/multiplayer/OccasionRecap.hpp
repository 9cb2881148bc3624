#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/records/Addition.hpp"
#include "core/records/Stored.hpp"

namespace Gushmere::Campaign {
struct SaloonOffer;
struct SaloonOfferDefinition;
}  // namespace Gushmere::Campaign

// The events of one year in an online campaign. The server sends them as JSON, and clients store them as bytes.
namespace Gushmere::Multiplayer::Models {

// The name of the offer's definition and the values that were chosen at random for this offer. Clients recreate the
// offer from them. Fixed-point numbers are stored as raw integers.
struct SaloonOffer {
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, PriceVariationRaw), (int32_t, Group),
                     (std::vector<int32_t>, ModifierVariationsRaw), (std::string, DefinitionName))

    static SaloonOffer FromOffer(const Gushmere::Campaign::SaloonOffer& offer);
    static std::vector<SaloonOffer> FromOffers(std::span<const Gushmere::Campaign::SaloonOffer> offers);
    // Converts this record to an offer. `definition` must be the definition whose name is DefinitionName.
    Gushmere::Campaign::SaloonOffer ToOffer(const Gushmere::Campaign::SaloonOfferDefinition& definition,
                                            int areaIndex) const;
};

struct CampaignLandAuctionOffer {
    GUSHMERE_MEMBERS((int32_t, CampaignPlayerID), (int32_t, Offer), (int32_t, Priority), (int32_t, EstateIndex))
    friend bool operator==(const CampaignLandAuctionOffer&, const CampaignLandAuctionOffer&) = default;
};

// A player's results and balances at the start of the year, after its land auction, and at its end.
struct PlayerRecap {
    GUSHMERE_MEMBERS((int32_t, Occasion), (int32_t, UserID), (int32_t, PlayerID), (int32_t, OldBalance),
                     (int32_t, NewBalance), (int32_t, LandAuctionBalance), (int32_t, WinningLandAuctionBid),
                     (std::vector<std::string>, BoughtUpgrades), (int32_t, StockBid),
                     (std::vector<CampaignLandAuctionOffer>, LandAuctionOffers), (int32_t, LoanUnits),
                     (int32_t, BoughtEstateIndex), (std::vector<int32_t>, TakenSaloonOffers), (int32_t, Profit),
                     (std::string, EarnedBadge),
                     (Addition<int32_t>, LeaseRefund))  // the part of Profit that was refunded for the lease
};

// A year's recaps and offers. LandAuctionCourse contains all bids of its land auction in chronological order.
struct OccasionRecap {
    GUSHMERE_MEMBERS((int32_t, CampaignID), (int32_t, Occasion), (int32_t, Stocks), (int32_t, PlayerMoney),
                     (int32_t, StockAuctionWinner), (std::vector<SaloonOffer>, SaloonOffers),
                     (std::vector<PlayerRecap>, PlayerRecaps),
                     (Addition<std::vector<CampaignLandAuctionOffer>>, LandAuctionCourse))
    const PlayerRecap* FindPlayer(int playerID) const;            // null if the player has no recap
    const PlayerRecap* GetPlayerRecapByUserID(int userID) const;  // the user's first recap, or null
};

}  // namespace Gushmere::Multiplayer::Models

namespace Gushmere {

extern template struct Stored::Form<Multiplayer::Models::OccasionRecap>;
extern template struct Stored::Form<Multiplayer::Models::PlayerRecap>;
extern template struct Stored::Form<Multiplayer::Models::SaloonOffer>;
extern template struct Stored::Form<Multiplayer::Models::CampaignLandAuctionOffer>;

}  // namespace Gushmere

// The game itself only reads whole recaps; the other readers are there for tools.
namespace Gushmere::Multiplayer {

inline constexpr Stored::Reader<Models::OccasionRecap> ReadOccasionRecapModel;
inline constexpr Stored::Reader<Models::PlayerRecap> ReadPlayerRecapModel;  // needs the version of the whole recap
inline constexpr Stored::Reader<Models::SaloonOffer> ReadSaloonOfferModel;
inline constexpr Stored::Reader<Models::CampaignLandAuctionOffer> ReadCampaignLandAuctionOfferModel;

}  // namespace Gushmere::Multiplayer
