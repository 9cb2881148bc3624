#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/campaign/Campaign.hpp"
#include "core/campaign/LandAuctionServer.hpp"
#include "core/multiplayer/MpPlayer.hpp"
#include "core/multiplayer/OccasionRecap.hpp"

// Messages for playing an online campaign: the current year as its player sees it, actions in town, and levels.
namespace Gushmere::Multiplayer::Models {

// ---- Offers and artefacts

struct SaloonNamePrice {
    GUSHMERE_MEMBERS((std::string, Name), (int32_t, PriceVariationRaw), (int32_t, Group),
                     (std::vector<int32_t>, ModifierVariationsRaw))
};

struct TakenSaloonOffers {
    GUSHMERE_MEMBERS((std::vector<int32_t>, SaloonOfferIDs))
};

struct BuyUpgrade {
    GUSHMERE_MEMBERS((std::string, Upgrade))
};

// ---- The occasion

struct PlayerInfo {
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, PlayerID), (bool, IsBot), (int32_t, Stocks),
                     (std::optional<int32_t>, KnockoutOccasion), (std::string, TenantName), (int32_t, OldUserID),
                     (Multiplayer::LeaveReason, LeaveReason), (std::vector<int32_t>, AfkOccasions))
};

struct AuctionedEstate {
    GUSHMERE_MEMBERS((int32_t, CampaignPlayerID), (int32_t, EstateIndex), (int32_t, Occasion), (int32_t, OilSupply),
                     (bool, Played))
};

struct OccasionData {
    GUSHMERE_MEMBERS((int32_t, CampaignGameID), (int32_t, PlayerOccasion),
                     (std::vector<Models::PlayerInfo>, PlayerInfo), (int32_t, CurrentStocks),
                     (std::vector<SaloonOffer>, SaloonOffers), (std::vector<AuctionedEstate>, AuctionedEstates),
                     (int32_t, PlayerMoney), (int32_t, PlayerLoanUnits),
                     (std::vector<std::string>, PlayerOwnedUpgrades), (std::vector<int32_t>, PlayerTakenSaloonOffers),
                     (bool, PlayerOfferedLand), (bool, PlayerOfferedStock),
                     (std::optional<int32_t>, TenantStartingMoney))
};

// ---- Auctions

struct LandAuctionData {
    GUSHMERE_MEMBERS((int32_t, BestEstateIndex), (std::vector<int32_t>, LastPlayedEstates))
};

struct LandAuctionBid {
    GUSHMERE_MEMBERS((std::vector<Gushmere::Campaign::DesiredBid>, EstateBids))
};

struct LandAuctionOffers {
    GUSHMERE_MEMBERS((std::vector<MpEstateBid>, Offers))
};

struct StockBid {
    GUSHMERE_MEMBERS((int32_t, Occasion), (int32_t, Bid))
};

// The field must be called "offer" in lower case, as in the protocol.
struct StockAuctionOfferBody {
    GUSHMERE_MEMBERS((int32_t, offer))
};

struct StockAuctionOffer {
    GUSHMERE_MEMBERS((int32_t, WinnerID))
};

struct StockAuctionInfo {
    GUSHMERE_MEMBERS((int32_t, Stocks), (bool, HasWinner), (bool, HaveMadeOffer), (int32_t, Offer))
};

// ---- Levels

// The input from which an estate's level is generated, and the final rules with which the server checks the level.
struct LevelInputConfig {
    GUSHMERE_MEMBERS((uint64_t, Seed), (int32_t, OilSupply), (int32_t, GasSupply), (int32_t, WaterSupply),
                     (int32_t, RockAmount), (int32_t, HardRockAmount), (int32_t, LavaAmount), (std::string, Artifact),
                     (bool, HasDiamond), (int32_t, StartingMoney), (int32_t, Price), (std::string, Province),
                     (int32_t, CampaignAreaIndex), (std::string, LevelConfig), (int32_t, ReplayVersion))

    static LevelInputConfig FromLevelGenInput(const LevelGenInput& input);
    // Returns the input for generating the level. The starting money comes from the campaign's definition. If Province
    // is empty, it is first set to the estate's province: the rules require that this message is changed, too.
    LevelGenInput ToLevelGenInput(const Gushmere::Campaign::Campaign& campaign);
    LevelGenInput ToLevelGenInput() const;
};

// A level's commands, as a gzip-compressed list in Base64, and the profit that the client has computed.
struct SubmitGameModel {
    GUSHMERE_MEMBERS((int32_t, Profit), (std::string, ReplayCommandsBase64), (bool, FoundDiamond),
                     (std::string, FoundArtifact), (int32_t, ReplayVersion))
};

// The recording of a level that was played on an estate.
struct EstateReplay {
    GUSHMERE_MEMBERS((LevelInputConfig, LevelGenInput), (std::string, ReplayCommandsBase64), (int32_t, ReplayVersion),
                     (std::vector<std::string>, Upgrades), (std::vector<SaloonNamePrice>, SaloonOffers),
                     (int32_t, Occasion), (int32_t, Profit))
};

}  // namespace Gushmere::Multiplayer::Models
