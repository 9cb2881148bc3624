#pragma once
#include <span>
#include <vector>

#include "core/maths/LCPrng.hpp"
#include "core/multiplayer/MpCampaign.hpp"

// Computes the bids of AI seats in online campaigns.
namespace Gushmere::Multiplayer {

namespace MultiplayerLandAuctionAI {
// Ranks the available estates by the discoveries around them, with one random draw for each estate. Returns an empty
// list if fewer than numOffers estates are left.
std::vector<MpEstateBid> CalculateAIEstateOffers(LCPrng& rng, const Gushmere::Campaign::Campaign& campaign,
                                                 const Gushmere::Campaign::CampaignArea& area,
                                                 const Gushmere::Campaign::LandAuctionConfig& auctionConfig,
                                                 const Gushmere::Campaign::LandAuctionAIConfig& aiConfig,
                                                 const MpPlayer& ai, std::span<const Estate* const> playedEstates,
                                                 std::span<const Estate* const> availableEstates, int numOffers);
}  // namespace MultiplayerLandAuctionAI

namespace MultiplayerStockAuctionAI {
// Returns an AI's bid for shares: a part of its money that changes in the course of the game, and at least 1.
int CalculateRivalBids(const Gushmere::Campaign::StockAuctionAIConfig& aiConfig, const MpPlayer& ai,
                       const MpCampaign& data, LCPrng& rng);
}  // namespace MultiplayerStockAuctionAI

}  // namespace Gushmere::Multiplayer
