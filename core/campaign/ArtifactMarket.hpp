#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/Fields.hpp"

namespace Gushmere::Campaign {

// Whether the trader buys the artefact from the tenant or sells it to them.
enum class ArtifactOfferType : uint8_t { None = 0, Buy = 1, Sell = 2 };

struct Artifact {
    GUSHMERE_MEMBERS((std::string, Name), (std::string, Province), (float, MinBuyPrice), (float, MaxBuyPrice),
                     (float, MinSellPrice), (float, MaxSellPrice), (float, PriceRounding))
    const std::string& ToString() const { return Name; }
};

using OwnedArtifacts = std::map<std::string, int32_t>;

struct ArtifactMarketOffer {
    GUSHMERE_MEMBERS((std::string, ArtifactName), (int32_t, Price), (ArtifactOfferType, Type), (bool, Taken),
                     (std::string, SellerName))
    std::string ToString() const;

    static std::vector<ArtifactMarketOffer> GenerateMarketClassic(int marketSize,
                                                                  const std::vector<Artifact>& availableArtifacts,
                                                                  const OwnedArtifacts& ownedArtifacts,
                                                                  const std::vector<std::string>& sellerNames,
                                                                  float badOfferResetChance, uint64_t seed);
    // For other editions: this game's online campaigns have no artefacts.
    static std::vector<ArtifactMarketOffer> GenerateMarketMultiplayer(int marketSize,
                                                                      const std::vector<Artifact>& availableArtifacts,
                                                                      const std::vector<std::string>& sellerNames,
                                                                      int seed);
};

// An offer for a bundle of sticks. The price is for the whole bundle.
struct DynamiteOffer {
    GUSHMERE_MEMBERS((int32_t, Price), (int32_t, Amount))
};

}  // namespace Gushmere::Campaign
