#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/ConfigModifiers.hpp"
#include "core/maths/Fix.hpp"

// Saloon deals change the rules of the next level for a price. A deal's definition contains ranges of values, and each
// offer contains the values that were drawn from them.
namespace Gushmere::Campaign {

// clang-format off
#define GUSHMERE_SALOON_MODIFIER_FIELDS(F) \
    F(std::string, LzTag, {}) \
    F(std::string, Type, {}) \
    F(std::string, Name, {}) \
    F(std::vector<Fix32>, MinValues, {}) \
    F(std::vector<Fix32>, MaxValues, {}) \
    F(int32_t, Tier, 0) \
    F(bool, IsPercentage, false)

#define GUSHMERE_SALOON_OFFER_DEFINITION_FIELDS(F) \
    F(std::string, Localization, {}) \
    F(std::string, Name, {}) \
    F(std::string, Guy, {}) \
    F(Fix32, Chance, {}) \
    F(Fix32, StartingOccasion, {}) \
    F(std::vector<Fix32>, AreaPriceModifiers, {}) \
    F(std::vector<Fix32>, MinPrices, {}) \
    F(std::vector<Fix32>, MaxPrices, {}) \
    F(std::vector<SaloonModifier>, LevelModifiers, {})

#define GUSHMERE_SALOON_OFFER_FIELDS(F) \
    F(int32_t, ID, 0) \
    F(int32_t, Price, 0) \
    F(std::string, DefinitionName, {}) \
    F(Fix32, PriceVariation, {}) \
    F(std::vector<Fix32>, ModifierVariations, {}) \
    F(int32_t, Group, 0) \
    F(int32_t, AreaIndex, 0)
// clang-format on

// The guests who may offer a deal. Each has a portrait and a figure in the saloon; the last one is its owner.
inline constexpr std::array SaloonGuests{"dravik", "selmo", "tarquil", "gundric", "zephan", "morrel"};

struct SaloonModifier {
    GUSHMERE_FIELDS(GUSHMERE_SALOON_MODIFIER_FIELDS)
    SerializableModifier ToModifier(int group, Fix32 variation) const;
};

struct SaloonOfferDefinition {
    GUSHMERE_FIELDS(GUSHMERE_SALOON_OFFER_DEFINITION_FIELDS)
    std::vector<SerializableModifier> GetModifiers(int group, const std::vector<Fix32>& variations) const;
};

struct SaloonOffer {
    GUSHMERE_FIELDS(GUSHMERE_SALOON_OFFER_FIELDS)

    SaloonOffer() = default;
    // `areaIndex` only affects the price. The field AreaIndex stays 0.
    SaloonOffer(int id, const SaloonOfferDefinition& definition, int areaIndex, int group, Fix32 priceVariation,
                std::vector<Fix32> modifierVariations);

    std::vector<SerializableModifier> GetModifiers(const SaloonOfferDefinition& definition) const;
    // Returns the rule edits of all offers, in their order. An offer without a definition is logged and skipped.
    static std::vector<SerializableModifier> GetModifiers(std::span<const SaloonOffer> offers,
                                                          std::span<const SaloonOfferDefinition> definitions);
};

// Returns the first definition with the given name. If there is none, logs an error and returns null.
const SaloonOfferDefinition* FindSaloonOfferDefinition(std::span<const SaloonOfferDefinition> definitions,
                                                       const std::string& name);

}  // namespace Gushmere::Campaign
