#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/Fields.hpp"

namespace Gushmere::Campaign {

// clang-format off
#define GUSHMERE_ARTIFACT_FIELDS(F) \
    F(std::string, Name, {}) \
    F(std::string, Province, {}) \
    F(float, MinBuyPrice, 0) \
    F(float, MaxBuyPrice, 0) \
    F(float, MinSellPrice, 0) \
    F(float, MaxSellPrice, 0) \
    F(float, PriceRounding, 0)

#define GUSHMERE_ARTIFACT_MARKET_OFFER_FIELDS(F) \
    F(std::string, ArtifactName, {}) \
    F(int32_t, Price, 0) \
    F(ArtifactOfferType, Type, ArtifactOfferType::None) \
    F(bool, Taken, false) \
    F(std::string, SellerName, {})

#define GUSHMERE_DYNAMITE_OFFER_FIELDS(F) \
    F(int32_t, Price, 0) \
    F(int32_t, Amount, 0)
// clang-format on

// Whether the trader buys the artefact from the tenant or sells it to them.
enum class ArtifactOfferType : uint8_t { None = 0, Buy = 1, Sell = 2 };

struct Artifact {
    GUSHMERE_FIELDS(GUSHMERE_ARTIFACT_FIELDS)
    const std::string& ToString() const { return Name; }
};

using OwnedArtifacts = std::map<std::string, int32_t>;

struct ArtifactMarketOffer {
    GUSHMERE_FIELDS(GUSHMERE_ARTIFACT_MARKET_OFFER_FIELDS)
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
    GUSHMERE_FIELDS(GUSHMERE_DYNAMITE_OFFER_FIELDS)
};

}  // namespace Gushmere::Campaign
