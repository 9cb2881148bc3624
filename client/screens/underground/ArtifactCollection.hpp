#pragma once
#include <string>

#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Client {

// Functions about the player's collection of artefacts. They read the current campaign, so the result is always up to
// date.
struct ArtifactCollection {
    const Campaign::CampaignData& Data;

    int GetCount(const std::string& artifact) const;
    int GetUniqueArtifactCount() const;
    bool IsComplete() const;
    bool BonusIslandUnlocked() const;  // the island follows when there is no other land left
    bool MaySailToBonusIsland() const;

    // Returns whether a trader's offer is available. Traders who buy an artefact disappear when the player has none to
    // sell.
    bool IsOpen(const Campaign::ArtifactMarketOffer& offer) const;
    bool CanPay(const Campaign::ArtifactMarketOffer& offer) const;
    // Selling it would leave the complete collection with a gap.
    bool WouldBreakCollection(const Campaign::ArtifactMarketOffer& offer) const;

    std::string GetSpeechKey() const;  // the key of the keeper's comment on the collection
};

}  // namespace Gushmere::Client
