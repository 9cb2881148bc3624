#include "client/screens/underground/ArtifactCollection.hpp"

#include <algorithm>

namespace Gushmere::Client {

using Campaign::ArtifactOfferType;

int ArtifactCollection::GetCount(const std::string& artifact) const {
    const auto& owned = Data.ActivePlayer().Artifacts;
    const auto found = owned.find(artifact);
    return found == owned.end() ? 0 : found->second;
}

int ArtifactCollection::GetUniqueArtifactCount() const {
    return static_cast<int>(std::ranges::count_if(
        Data.Campaign->Artifacts, [this](const auto& artifact) { return GetCount(artifact.Name) > 0; }));
}

bool ArtifactCollection::IsComplete() const {
    const auto& all = Data.Campaign->Artifacts;
    return !all.empty() && GetUniqueArtifactCount() == static_cast<int>(all.size());
}

bool ArtifactCollection::BonusIslandUnlocked() const {
    return IsComplete() && !Data.BonusIslandPlayed && Data.Campaign->BonusIslandInput;
}

bool ArtifactCollection::MaySailToBonusIsland() const {
    return BonusIslandUnlocked() && !Data.ActivePlayer().HasEstate();
}

bool ArtifactCollection::IsOpen(const Campaign::ArtifactMarketOffer& offer) const {
    return !offer.Taken && (offer.Type == ArtifactOfferType::Sell || GetCount(offer.ArtifactName) > 0);
}

bool ArtifactCollection::WouldBreakCollection(const Campaign::ArtifactMarketOffer& offer) const {
    return offer.Type == ArtifactOfferType::Buy && IsComplete() && GetCount(offer.ArtifactName) == 1;
}

std::string ArtifactCollection::GetSpeechKey() const {
    const std::string intro = "collection_speech_intro_";
    if (Data.PlayerWon()) return intro + "winner";
    if (Data.PlayerLost()) return intro + "loser";
    if (BonusIslandUnlocked())
        return intro + (MaySailToBonusIsland() ? "bonusisland_available" : "bonusisland_blocked");
    // The praise must begin with three of a province's four artefacts, and with six of the eight in two provinces.
    switch (Data.GetCurrentAreaIndex()) {
        case 0:
            return intro + (GetUniqueArtifactCount() < 3 ? "prospect" : "prospect_available");
        case 1:
            return intro + (GetUniqueArtifactCount() < 6 ? "prospect_2" : "prospect_available_2");
        case 2:
            return intro + (Data.BonusIslandPlayed ? "default" : "bonusisland");
        default:
            return intro + "default";
    }
}

}  // namespace Gushmere::Client
