#include "core/campaign/ArtifactMarket.hpp"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "core/campaign/Rounding.hpp"
#include "core/maths/LCPrng.hpp"

namespace Gushmere::Campaign {
namespace {

int DrawPrice(LCPrng& random, const Artifact& artifact, ArtifactOfferType type) {
    const bool buys = type == ArtifactOfferType::Buy;
    const float drawn = random.Range(buys ? artifact.MinBuyPrice : artifact.MinSellPrice,
                                     buys ? artifact.MaxBuyPrice : artifact.MaxSellPrice);
    const int price = TruncateToInt(static_cast<double>(drawn));
    if (!(artifact.PriceRounding > 0)) return price;
    const float steps = static_cast<float>(price) / artifact.PriceRounding;
    return TruncateToInt(RoundHalfEven(static_cast<double>(steps)) * static_cast<double>(artifact.PriceRounding));
}

}  // namespace

std::string ArtifactMarketOffer::ToString() const {
    static constexpr std::array names{"None", "Buy", "Sell"};
    return std::string(names.at(static_cast<size_t>(Type))) + " " + ArtifactName + " $" + std::to_string(Price) + " " +
           SellerName;
}

std::vector<ArtifactMarketOffer> ArtifactMarketOffer::GenerateMarketClassic(
    int marketSize, const std::vector<Artifact>& availableArtifacts, const OwnedArtifacts& ownedArtifacts,
    const std::vector<std::string>& sellerNames, float badOfferResetChance, uint64_t seed) {
    if (availableArtifacts.empty()) throw std::invalid_argument("availableArtifacts can't be empty.");
    if (badOfferResetChance >= 1)
        throw std::invalid_argument("A market that rejects all bad offers may loop for ever.");
    LCPrng random = LCPrng::GushmereClassic(seed);
    std::vector<ArtifactMarketOffer> offers;
    while (static_cast<int>(offers.size()) < marketSize) {
        const Artifact artifact = random.ChooseFromList(availableArtifacts);
        const auto found = ownedArtifacts.find(artifact.Name);
        const int owned = found == ownedArtifacts.end() ? 0 : found->second;
        ArtifactMarketOffer offer;
        offer.ArtifactName = artifact.Name;
        offer.Type = owned > 0 ? ArtifactOfferType::Buy : ArtifactOfferType::Sell;
        offer.Price = DrawPrice(random, artifact, offer.Type);
        offer.SellerName = random.ChooseFromList(sellerNames);

        // Usually drops offers to buy the tenant's last copy of an artefact. The next condition does the same with
        // repeated offers.
        if (owned == 1 && random.Range(0.0f, 1.0f) < badOfferResetChance) continue;
        if (!offers.empty() && random.Range(0.0f, 1.0f) < badOfferResetChance &&
            std::ranges::any_of(offers, [&](const ArtifactMarketOffer& earlier) {
                return earlier.Type == offer.Type && earlier.ArtifactName == offer.ArtifactName;
            })) {
            continue;
        }
        offers.push_back(std::move(offer));
    }
    return offers;
}

std::vector<ArtifactMarketOffer> ArtifactMarketOffer::GenerateMarketMultiplayer(
    int marketSize, const std::vector<Artifact>& availableArtifacts, const std::vector<std::string>& sellerNames,
    int seed) {
    // The misspelling is required.
    if (availableArtifacts.empty()) throw std::invalid_argument("avaiableArtifacts can't be empty.");
    static constexpr std::array types{ArtifactOfferType::Buy, ArtifactOfferType::Sell};
    LCPrng random = LCPrng::GushmereClassic(seed);
    std::vector<ArtifactMarketOffer> offers;
    for (int i = 0; i < marketSize; ++i) {
        const Artifact artifact = random.ChooseFromList(availableArtifacts);
        ArtifactMarketOffer offer;
        offer.ArtifactName = artifact.Name;
        offer.Type = random.ChooseFromArray(types);
        offer.Price = DrawPrice(random, artifact, offer.Type);
        offer.SellerName = random.ChooseFromList(sellerNames);
        offers.push_back(std::move(offer));
    }
    return offers;
}

}  // namespace Gushmere::Campaign
