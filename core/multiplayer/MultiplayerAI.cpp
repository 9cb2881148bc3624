#include "core/multiplayer/MultiplayerAI.hpp"

#include <algorithm>
#include <string>

#include "core/campaign/LandAuction.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::Multiplayer {
namespace {

struct Candidate {
    const Estate* Where;
    float Priority = 0;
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
    std::vector<Candidate> candidates;
    for (const Estate* estate : availableEstates) candidates.push_back({estate});

    // Discoveries on nearby estates are the best evidence of an estate's value. Later in the game, the AI relies on
    // them more.
    const float risk = TMath::Clamp(
        aiConfig.RivalRiskFactorBase + aiConfig.RivalRiskFactorOccasionMultiplier * static_cast<float>(ai.Occasion),
        aiConfig.RivalRiskFactorMin, aiConfig.RivalRiskFactorMax);
    const Fix32 mapSizes[] = {campaign.MapWidth(), campaign.MapHeight()};
    const float radius = TMath::Mean(mapSizes).Float() * aiConfig.RivalEstateInfluenceRadiusFactor;
    for (const Estate* played : playedEstates) {
        const float surplus = (Fix64(played->OilSupply) - area.AvgOilSupply).Float();
        for (Candidate& candidate : candidates) {
            const float distance = candidate.Where->Position.DistanceTo(played->Position).Float();
            if (distance < radius) candidate.Priority += surplus * (risk * ((radius - distance) / radius));
        }
    }
    for (Candidate& candidate : candidates) {
        if (candidate.Where->Price > ai.Money) candidate.Priority += aiConfig.RivalEstateUnaffordablePrio;
    }
    for (Candidate& candidate : candidates) {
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
    const auto firstStocks = std::ranges::find_if(data.LevelStocks, [](int amount) { return amount > 0; });
    const float first =
        firstStocks == data.LevelStocks.end() ? -1.0f : static_cast<float>(firstStocks - data.LevelStocks.begin());
    const float progress =
        TMath::Fraction(static_cast<float>(data.CampaignOccasion), first, static_cast<float>(data.LevelStocks.size()));
    const float balance =
        TMath::Clamp(TMath::Lerp(aiConfig.AIBalanceFactorStart, aiConfig.AIBalanceFactorEnd, progress) +
                         rng.Range(aiConfig.AIBalanceFactorVariation),
                     0.0f, 1.0f);
    return TMath::Clamp(static_cast<int>(balance * static_cast<float>(ai.Money)), 1, ai.Money);
}

}  // namespace Gushmere::Multiplayer
