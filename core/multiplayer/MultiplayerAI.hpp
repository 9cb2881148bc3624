#pragma once
#include <span>
#include <vector>

#include "core/maths/LCPrng.hpp"
#include "core/multiplayer/MpCampaign.hpp"

// Computes the bids of AI seats in online campaigns.
namespace Gushmere::Multiplayer {

namespace MultiplayerLandAuctionAI {
// Returns bids for the most promising estates, judged by the oil that was found nearby. Draws one random number for
// each available estate. Returns an empty list if fewer than numOffers estates are left.
std::vector<MpEstateBid> CalculateAIEstateOffers(LCPrng& rng, const Gushmere::Campaign::Campaign& campaign,
                                                 const Gushmere::Campaign::CampaignArea& area,
                                                 const Gushmere::Campaign::LandAuctionConfig& auctionConfig,
                                                 const Gushmere::Campaign::LandAuctionAIConfig& aiConfig,
                                                 const MpPlayer& ai, std::span<const Estate* const> playedEstates,
                                                 std::span<const Estate* const> availableEstates, int numOffers);
}  // namespace MultiplayerLandAuctionAI

namespace MultiplayerStockAuctionAI {
// Returns an AI's bid for shares: a fraction of its money, but at least 1. The fraction changes in the course of the
// game.
int CalculateRivalBids(const Gushmere::Campaign::StockAuctionAIConfig& aiConfig, const MpPlayer& ai,
                       const MpCampaign& data, LCPrng& rng);
}  // namespace MultiplayerStockAuctionAI

}  // namespace Gushmere::Multiplayer
