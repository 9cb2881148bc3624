/*
 * Turns saloon deal definitions into concrete offers and offers into rule edits. An offer stores
 * only the drawn variations and its group, so its edits are computed again from the definition
 * whenever they are needed, and changing a definition also changes existing offers. The price is
 * the exception, because the constructor fixes it.
 */
#include "core/campaign/SaloonOffer.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "core/campaign/Rounding.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::Campaign {

// Picks a point between the group's limits and rounds it to hundredths: limits 1 and 2 with
// variation 0.256 give 1.256, then 1.26. A group without limits throws.
SerializableModifier SaloonModifier::ToModifier(int group, Fix32 variation) const {
    const auto index = static_cast<size_t>(group);
    const Fix32 value = TMath::Lerp(MinValues.at(index), MaxValues.at(index), variation);
    return {Type, Name, Fix32::Round(value * 100) / 100, Tier};
}

std::vector<SerializableModifier> SaloonOfferDefinition::GetModifiers(int group,
                                                                      const std::vector<Fix32>& variations) const {
    std::vector<SerializableModifier> modifiers;
    for (size_t i = 0; i < LevelModifiers.size(); ++i) {
        modifiers.push_back(LevelModifiers[i].ToModifier(group, variations.at(i)));
    }
    return modifiers;
}

SaloonOffer::SaloonOffer(int id, const SaloonOfferDefinition& definition, int areaIndex, int group,
                         Fix32 priceVariation, std::vector<Fix32> modifierVariations)
    : ID(id),
      DefinitionName(definition.Name),
      PriceVariation(priceVariation),
      ModifierVariations(std::move(modifierVariations)),
      Group(group) {
    const auto area = static_cast<size_t>(areaIndex);
    const auto& factors = definition.AreaPriceModifiers;
    // Areas past the end of the list use the plain price.
    const Fix32 factor = area < factors.size() ? factors[area] : Fix32::One();
    const auto index = static_cast<size_t>(group);
    const Fix32 hundreds =
        TMath::Lerp(definition.MinPrices.at(index), definition.MaxPrices.at(index), priceVariation) * factor / 100;
    // Prices are whole hundreds, and halves go to the even hundred: 1850 becomes 1800, but 1950
    // becomes 2000.
    Price = TruncateToInt(RoundHalfEven(static_cast<double>(hundreds.Float()))) * 100;
    // Compares the member, because the parameter has been moved from by now.
    if (definition.LevelModifiers.size() != ModifierVariations.size()) {
        throw std::invalid_argument("Variation count does not match SaloonModifier count");
    }
}

std::vector<SerializableModifier> SaloonOffer::GetModifiers(const SaloonOfferDefinition& definition) const {
    return definition.GetModifiers(Group, ModifierVariations);
}

std::vector<SerializableModifier> SaloonOffer::GetModifiers(std::span<const SaloonOffer> offers,
                                                            std::span<const SaloonOfferDefinition> definitions) {
    std::vector<SerializableModifier> modifiers;
    for (const SaloonOffer& offer : offers) {
        const SaloonOfferDefinition* definition = FindSaloonOfferDefinition(definitions, offer.DefinitionName);
        if (!definition) continue;
        std::ranges::move(offer.GetModifiers(*definition), std::back_inserter(modifiers));
    }
    return modifiers;
}

const SaloonOfferDefinition* FindSaloonOfferDefinition(std::span<const SaloonOfferDefinition> definitions,
                                                       const std::string& name) {
    // The result points into the caller's definitions and is valid only as long as they are.
    const auto found = std::ranges::find(definitions, name, &SaloonOfferDefinition::Name);
    if (found != definitions.end()) return &*found;
    constexpr Base::Log log("CampaignData");
    log.Warn("Could not find SaloonOfferDefinition with name '{}'", name);
    return nullptr;
}

}  // namespace Gushmere::Campaign
