#include "core/multiplayer/MultiplayerAI.hpp"

#include <algorithm>
#include <string>

#include "core/campaign/LandAuction.hpp"
#include "core/campaign/RivalAI.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::Multiplayer {
namespace {

namespace RivalAI = Gushmere::Campaign::RivalAI;

struct Candidate {
    const Estate* Where;
    float Priority;
};

// Returns the amount to which an AI's bids are scaled: 1000 for each digit of its money after the first, so 0 for 7 and
// 2000 for 250.
int BidScale(int money) { return money <= 0 ? 0 : 1000 * (static_cast<int>(std::to_string(money).size()) - 1); }

}  // namespace

std::vector<MpEstateBid> MultiplayerLandAuctionAI::CalculateAIEstateOffers(
    LCPrng& rng, const Gushmere::Campaign::Campaign& campaign, const Gushmere::Campaign::CampaignArea& area,
    const Gushmere::Campaign::LandAuctionConfig& auctionConfig, const Gushmere::Campaign::LandAuctionAIConfig& aiConfig,
    const MpPlayer& ai, std::span<const Estate* const> playedEstates, std::span<const Estate* const> availableEstates,
    int numOffers) {
    if (std::ssize(availableEstates) < numOffers) return {};
    const std::vector<float> worth =
        RivalAI::JudgeEstates(aiConfig, campaign, area, ai.Occasion, playedEstates, availableEstates);
    std::vector<Candidate> candidates;
    for (size_t i = 0; i < worth.size(); ++i) {
        Candidate& candidate = candidates.emplace_back(Candidate{availableEstates[i], worth[i]});
        if (candidate.Where->Price > ai.Money) candidate.Priority += aiConfig.RivalEstateUnaffordablePrio;
        candidate.Priority += rng.Range(-aiConfig.RivalEstatePrioRandomness, aiConfig.RivalEstatePrioRandomness);
    }
    std::ranges::stable_sort(candidates, std::greater(), &Candidate::Priority);
    candidates.resize(static_cast<size_t>(std::max(0, numOffers)));

    std::vector<MpEstateBid> bids;
    for (const Candidate& candidate : candidates) {
        const float least = candidates.back().Priority;
        const float range = candidates.front().Priority - least;
        const float share = range == 0 ? 0 : (candidate.Priority - least) / range;
        const int desired = std::max(campaign.LandAuctionConfig.BidStart,
                                     static_cast<int>(static_cast<float>(BidScale(ai.Money)) * share + 1));
        int bid = Gushmere::Campaign::LandAuctionHelper::FirstValidBid(auctionConfig, desired);
        if (bid > ai.Money) bid = auctionConfig.BidStart;
        bids.push_back({ai.PlayerID, ai.Occasion, bid, static_cast<int32_t>(bids.size()) + 1, candidate.Where->ID});
    }
    return bids;
}

int MultiplayerStockAuctionAI::CalculateRivalBids(const Gushmere::Campaign::StockAuctionAIConfig& aiConfig,
                                                  const MpPlayer& ai, const MpCampaign& data, LCPrng& rng) {
    const float share = RivalAI::GetShareOffered(aiConfig, data.LevelStocks, data.CampaignOccasion);
    const float balance = TMath::Clamp(share + rng.Range(aiConfig.AIBalanceFactorVariation), 0.0f, 1.0f);
    return TMath::Clamp(static_cast<int>(balance * static_cast<float>(ai.Money)), 1, ai.Money);
}

}  // namespace Gushmere::Multiplayer
