#include "client/screens/recaps/RecapPurchases.hpp"

#include <cmath>

#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/resources/Resources.hpp"

namespace Gushmere::Client {

std::string DescribeDeal(const Campaign::SaloonOffer& offer, const Campaign::SaloonOfferDefinition& definition) {
    Localization::Values values;
    for (size_t i = 0; i < definition.LevelModifiers.size() && i < offer.ModifierVariations.size(); ++i) {
        const Campaign::SaloonModifier& modifier = definition.LevelModifiers[i];
        const double value = modifier.ToModifier(offer.Group, offer.ModifierVariations[i]).Value.Double();
        // Percentages are stored as factors such as 0.85, which may be slightly too low. Therefore, they are rounded
        // here.
        values.insert(values.end(),
                      {modifier.LzTag, modifier.IsPercentage ? std::to_string(std::lround(std::abs(value - 1) * 100))
                                                             : Base::FormatNumber(value, {.Decimals = 2})});
    }
    return Localization::GetStringWithOptionalValues("recap_" + definition.Localization, values);
}

std::vector<RecapPurchase> GetRecapPurchases(const LevelRecapRow& row, const Campaign::Campaign& definition) {
    Engine::Resources& resources = GetRunningApp().Resources;
    std::vector<RecapPurchase> bought;
    if (row.Interest > 1) {
        bought.push_back({resources.GetSprite("ticket/loan"),
                          Localization::GetString("recap_townloans", {"interest", FormatMoney(row.Interest)})});
    }
    for (const auto& offer : row.Offers) {
        const auto& deal = *Campaign::FindSaloonOfferDefinition(definition.SaloonOffers, offer.DefinitionName);
        const std::string dealer = "portrait/" + deal.Guy;
        bought.push_back(
            {resources.HasSprite(dealer) ? resources.GetSprite(dealer) : nullptr, DescribeDeal(offer, deal), true});
    }
    for (const std::string& name : row.Upgrades) {
        const Campaign::CampaignUpgrade* upgrade = definition.FindUpgrade(name);
        const InventionMap* invention = InventionMapping::Get().Find(name);
        if (!upgrade || !invention) continue;
        bought.push_back({invention->inventionImage,
                          Localization::GetString(upgrade->NameLocalization()) + "<br>" + FormatPrice(upgrade->Price)});
    }
    return bought;
}

}  // namespace Gushmere::Client
