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

// clang-format off
#define GUSHMERE_MODEL_SALOON_OFFER_FIELDS(F) \
    F(int32_t, ID, 0) \
    F(int32_t, PriceVariationRaw, 0) \
    F(int32_t, Group, 0) \
    F(std::vector<int32_t>, ModifierVariationsRaw, {}) \
    F(std::string, DefinitionName, {})

#define GUSHMERE_MODEL_CAMPAIGN_LAND_AUCTION_OFFER_FIELDS(F) \
    F(int32_t, CampaignPlayerID, 0) \
    F(int32_t, Offer, 0) \
    F(int32_t, Priority, 0) \
    F(int32_t, EstateIndex, 0)

#define GUSHMERE_MODEL_PLAYER_RECAP_FIELDS(F) \
    F(int32_t, Occasion, 0) \
    F(int32_t, UserID, 0) \
    F(int32_t, PlayerID, 0) \
    F(int32_t, OldBalance, 0) \
    F(int32_t, NewBalance, 0) \
    F(int32_t, LandAuctionBalance, 0) \
    F(int32_t, WinningLandAuctionBid, 0) \
    F(std::vector<std::string>, BoughtUpgrades, {}) \
    F(int32_t, StockBid, 0) \
    F(std::vector<CampaignLandAuctionOffer>, LandAuctionOffers, {}) \
    F(int32_t, LoanUnits, 0) \
    F(int32_t, BoughtEstateIndex, 0) \
    F(std::vector<int32_t>, TakenSaloonOffers, {}) \
    F(int32_t, Profit, 0) \
    F(std::string, EarnedBadge, {}) \
    F(Addition<int32_t>, LeaseRefund, {}) /* the part of Profit that was refunded for the lease */

#define GUSHMERE_MODEL_OCCASION_RECAP_FIELDS(F) \
    F(int32_t, CampaignID, 0) \
    F(int32_t, Occasion, 0) \
    F(int32_t, Stocks, 0) \
    F(int32_t, PlayerMoney, 0) \
    F(int32_t, StockAuctionWinner, 0) \
    F(std::vector<SaloonOffer>, SaloonOffers, {}) \
    F(std::vector<PlayerRecap>, PlayerRecaps, {}) \
    F(Addition<std::vector<CampaignLandAuctionOffer>>, LandAuctionCourse, {}) /* all bids in chronological order */
// clang-format on

// The name of the offer's definition and the values that were chosen at random for this offer. Clients recreate the
// offer from them. Fixed-point numbers are stored as raw integers.
struct SaloonOffer {
    GUSHMERE_FIELDS(GUSHMERE_MODEL_SALOON_OFFER_FIELDS)

    static SaloonOffer FromOffer(const Gushmere::Campaign::SaloonOffer& offer);
    static std::vector<SaloonOffer> FromOffers(std::span<const Gushmere::Campaign::SaloonOffer> offers);
    // Converts this record to an offer. `definition` must be the definition whose name is DefinitionName.
    Gushmere::Campaign::SaloonOffer ToOffer(const Gushmere::Campaign::SaloonOfferDefinition& definition,
                                            int areaIndex) const;
};

struct CampaignLandAuctionOffer {
    GUSHMERE_FIELDS(GUSHMERE_MODEL_CAMPAIGN_LAND_AUCTION_OFFER_FIELDS)
    friend bool operator==(const CampaignLandAuctionOffer&, const CampaignLandAuctionOffer&) = default;
};

// A player's results and balances at the start of the year, after its land auction, and at its end.
struct PlayerRecap {
    GUSHMERE_FIELDS(GUSHMERE_MODEL_PLAYER_RECAP_FIELDS)
};

struct OccasionRecap {
    GUSHMERE_FIELDS(GUSHMERE_MODEL_OCCASION_RECAP_FIELDS)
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
