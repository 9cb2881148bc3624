#pragma once
#include <string>

#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Client {

// What the player has found so far, and what that means for him. Always asks the campaign, so it never lags behind.
struct ArtifactCollection {
    const Campaign::CampaignData& Data;

    int GetCount(const std::string& artifact) const;
    int GetUniqueArtifactCount() const;
    bool IsComplete() const;
    bool BonusIslandUnlocked() const;  // it waits until he has no other land
    bool MaySailToBonusIsland() const;

    // A trader waits with it; whoever wants to buy only does so while there is something to sell him.
    bool IsOpen(const Campaign::ArtifactMarketOffer& offer) const;
    bool CanPay(const Campaign::ArtifactMarketOffer& offer) const;
    bool WouldBreakIt(const Campaign::ArtifactMarketOffer& offer) const;  // takes the last one of a whole collection

    std::string GetSpeechKey() const;  // what the keeper thinks of it all
};

}  // namespace Gushmere::Client
