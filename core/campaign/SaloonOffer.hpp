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

// The guests who may offer a deal. Each has a portrait and a figure in the saloon; the last one is its owner.
inline constexpr std::array SaloonGuests{"dravik", "selmo", "tarquil", "gundric", "zephan", "morrel"};

struct SaloonModifier {
    GUSHMERE_MEMBERS((std::string, LzTag), (std::string, Type), (std::string, Name), (std::vector<Fix32>, MinValues),
                     (std::vector<Fix32>, MaxValues), (int32_t, Tier), (bool, IsPercentage))
    SerializableModifier ToModifier(int group, Fix32 variation) const;
};

struct SaloonOfferDefinition {
    GUSHMERE_MEMBERS((std::string, Localization), (std::string, Name), (std::string, Guy), (Fix32, Chance),
                     (Fix32, StartingOccasion), (std::vector<Fix32>, AreaPriceModifiers),
                     (std::vector<Fix32>, MinPrices), (std::vector<Fix32>, MaxPrices),
                     (std::vector<SaloonModifier>, LevelModifiers))
    std::vector<SerializableModifier> GetModifiers(int group, const std::vector<Fix32>& variations) const;
};

struct SaloonOffer {
    GUSHMERE_MEMBERS((int32_t, ID), (int32_t, Price), (std::string, DefinitionName), (Fix32, PriceVariation),
                     (std::vector<Fix32>, ModifierVariations), (int32_t, Group), (int32_t, AreaIndex))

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
