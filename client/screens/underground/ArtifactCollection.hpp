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
    bool BonusIslandUnlocked() const;  // true if the collection is complete and the island wasn't played yet
    bool MaySailToBonusIsland() const;

    // Returns whether a trader's offer is available. Traders who buy an artefact disappear when the player has none to
    // sell.
    bool IsOpen(const Campaign::ArtifactMarketOffer& offer) const;
    // Returns whether selling the artefact would leave a gap in the complete collection.
    bool WouldBreakCollection(const Campaign::ArtifactMarketOffer& offer) const;

    std::string GetSpeechKey() const;  // the key of the shopkeeper's comment on the collection
};

}  // namespace Gushmere::Client
