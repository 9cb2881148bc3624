#pragma once
#include <span>
#include <vector>

#include "core/maths/LCPrng.hpp"
#include "core/multiplayer/MpCampaign.hpp"

// What the AI's seats bid in an online campaign.
namespace Gushmere::Multiplayer {

namespace MultiplayerLandAuctionAI {
// Ranks the available estates by the finds around them. One draw an estate. Empty where fewer than numOffers are left.
std::vector<MpEstateBid> CalculateAIEstateOffers(LCPrng& rng, const Gushmere::Campaign::Campaign& campaign,
                                                 const Gushmere::Campaign::CampaignArea& area,
                                                 const Gushmere::Campaign::LandAuctionConfig& auctionConfig,
                                                 const Gushmere::Campaign::LandAuctionAIConfig& aiConfig,
                                                 const MpPlayer& ai, std::span<const Estate* const> playedEstates,
                                                 std::span<const Estate* const> availableEstates, int numOffers);
}  // namespace MultiplayerLandAuctionAI

namespace MultiplayerStockAuctionAI {
// A growing share of the seat's money; at least 1.
int CalculateRivalBids(const Gushmere::Campaign::StockAuctionAIConfig& aiConfig, const MpPlayer& ai,
                       const MpCampaign& data, LCPrng& rng);
}  // namespace MultiplayerStockAuctionAI

}  // namespace Gushmere::Multiplayer
