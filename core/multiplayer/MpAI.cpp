/*
 * Plays the turns of AI seats through the same operations that users' requests go through, so the
 * bids of an AI pass the same checks. A turn plays the level first, then bids for shares and
 * finally for land. Each bid has a cheap fallback for when the first offer is refused, because the
 * other players wait for it.
 */
#include "core/campaign/RivalAI.hpp"
#include "core/multiplayer/MultiplayerAI.hpp"
#include "core/multiplayer/OnlineSeeds.hpp"

namespace Gushmere::Multiplayer {

void MpCampaign::DoAiStuff() {
    for (MpPlayer& player : CampaignPlayers) {
        if (player.IsBot && player.InGame()) DoAiTurn(player);
    }
}

void MpCampaign::DoAiTurn(MpPlayer& player) {
    // Without an estate for the player's current occasion there is no level to play, and only the
    // bids follow.
    if (GetPlayerOwnedEstate(player.PlayerID, player.Occasion)) {
        if (!IsEndgame(player.Occasion)) AIBuyUpgrades(player);
        SubmitLevelAI(player);
    }
    if (!player.StockAuctionBids.contains(player.Occasion)) {
        LCPrng random = LCPrng::GushmereClassic(OnlineSeeds()());
        const int offer = MultiplayerStockAuctionAI::CalculateRivalBids(
            Gushmere::Campaign::StockAuctionAIConfig::Classic(), player, *this, random);
        // The offer is refused if it includes money from a loan. In that case, a valid offer is made automatically, so
        // that nobody has to wait for the AI.
        if (!MakeStockAuctionOffer(player.PlayerID, offer)) AutoResolveStockAuctionOffer(player);
    }
    AISubmitLandAuctionOffer(player);
}

void MpCampaign::AIBuyUpgrades(const MpPlayer& player) {
    const auto wanted = Gushmere::Campaign::RivalAI::GetAIUpgradePreferences(
        *Campaign, player.GetUpgradeNames(INT32_MAX), static_cast<float>(player.Money), player.AIUpgradePreference,
        player.Occasion, -1);
    // A refused purchase is passed over, and the remaining upgrades are still tried.
    for (const CampaignUpgrade* upgrade : wanted) BuyUpgrade(player.PlayerID, upgrade->Name);
}

void MpCampaign::AISubmitLandAuctionOffer(MpPlayer& player) {
    constexpr int NumOffers = 4;
    // This check must come before the loans; otherwise a repeated call would borrow again for an
    // offer that is then refused.
    if (HasBidForLand(player, player.Occasion) || IsEndgame(player.Occasion)) return;
    while (player.Money < Campaign->LandAuctionConfig.BidStart &&
           TakeLoan(player.PlayerID, 1) == TakeLoanResult::Success) {
    }
    const int areaIndex = Campaign->GetAreaIndex(player.Occasion);
    std::vector<const Estate*> played;
    std::vector<const Estate*> available;
    for (const Estate& estate : Estates) {
        // Estates with a tenant count as played in whatever area they lie. A free estate of
        // another area goes into neither list.
        if (!estate.TenantName.empty()) {
            played.push_back(&estate);
        } else if (estate.AreaIndex == areaIndex) {
            available.push_back(&estate);
        }
    }
    LCPrng random = LCPrng::GushmereClassic(OnlineSeeds()());
    auto bids = MultiplayerLandAuctionAI::CalculateAIEstateOffers(
        random, *Campaign, Campaign->Areas.at(static_cast<size_t>(areaIndex)), Campaign->LandAuctionConfig,
        Gushmere::Campaign::LandAuctionAIConfig::Multiplayer(), player, played, available, NumOffers);
    if (MakeLandAuctionOffer(player.PlayerID, bids)) return;
    // If the offer was refused, bids only the starting price, which can be paid with a loan.
    for (MpEstateBid& bid : bids) bid.Bid = Campaign->LandAuctionConfig.BidStart;
    // The highest bid now equals the least one, so the money check no longer applies; the checks
    // of area, number and duplicates still do.
    MakeLandAuctionOffer(player.PlayerID, bids);
}

}  // namespace Gushmere::Multiplayer
