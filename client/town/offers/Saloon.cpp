#include <algorithm>
#include <cmath>
#include <functional>

#include "base/Log.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "core/campaign/ConfigEdits.hpp"

namespace Gushmere::Client {

static const Campaign::SaloonOfferDefinition* FindDefinition(const TownState& town,
                                                             const Campaign::SaloonOffer& offer) {
    const auto& definitions = town.Definition().SaloonOffers;
    const auto found = std::ranges::find(definitions, offer.DefinitionName, &Campaign::SaloonOfferDefinition::Name);
    if (found != definitions.end()) return &*found;
    Base::Log("Saloon").Error("No SaloonOfferDefinition with name {} found in campaign", offer.DefinitionName);
    return nullptr;
}

static std::string FormatDealPrice(Fix32 price) {
    const double value = std::round(price.Double() * 100) / 100;
    return value >= 10 ? FormatPrice(price.Double()) : fmt::format("{}{:.2f}", CURRENCY_SIGN, value);
}

// Returns the name of the picture of the guest who offers a deal. For anybody else, returns the saloon's owner.
static const char* FindRegular(const std::string& guy) {
    const auto& guests = Campaign::SaloonGuests;
    const auto* found = std::ranges::find(guests, guy);
    return found == guests.end() ? guests.back() : *found;
}

static TicketInfo Invite(const char* label, TicketAction action, const char* guy, std::string text) {
    return {.Label = label,
            .Action = action,
            .ButtonLabel = Localization::GetString(std::string("guy_name_short_") + guy),
            .SheetText = std::move(text),
            .Picture = std::string("portrait/") + guy,
            .ConfirmText = Localization::GetString("tooltip_take_offer"),
            .Speaker = guy};
}

std::string Saloon::SaloonOfferText(const TownState& town, const Campaign::SaloonOffer& offer) {
    const auto* definition = FindDefinition(town, offer);
    if (!definition) return "Err: OFFERDEFINITION_NOT_FOUND";
    // Creates the level's rules twice, without any deals and with only this deal, to describe the difference.
    Campaign::TenantData player = town.Player();
    player.PurchasedSaloonOfferIDs.clear();
    LevelConfig usual = town.Data.CreateLevelConfig(player), changed = usual;
    Campaign::ApplyDeals(changed, offer.GetModifiers(*definition));
    Localization::Values values{"year", FormatYear(town.Data.Occasion)};
    std::vector<std::string> usualPrices;
    for (size_t i = 0; i < definition->LevelModifiers.size() && i < offer.ModifierVariations.size(); ++i) {
        const Campaign::SaloonModifier& modifier = definition->LevelModifiers[i];
        const SerializableModifier edit = modifier.ToModifier(offer.Group, offer.ModifierVariations[i]);
        const auto add = [&](const char* what, const std::string& value) {
            values.insert(values.end(), {modifier.LzTag + what, value});
        };
        // A discount of 15 % is stored as the factor 0.85, or slightly less because of rounding.
        if (modifier.IsPercentage) add("", std::to_string(std::lround(std::abs(edit.Value.Double() - 1) * 100)));
        if (const Fix32* price = Campaign::FindValue(changed, edit)) add("_price", FormatDealPrice(*price));
        if (const Fix32* price = Campaign::FindValue(usual, edit)) {
            usualPrices.push_back(FormatDealPrice(*price));
            add("_usual", usualPrices.back());
        }
    }
    // The text for several equal prices names them only once.
    const std::string equal = definition->Localization + "_equal";
    const bool isEqual = std::ranges::adjacent_find(usualPrices, std::not_equal_to{}) == usualPrices.end();
    return Localization::GetStringWithOptionalValues(
        isEqual && Localization::KeyExists(equal) ? equal : definition->Localization, values);
}

std::vector<TicketInfo> Saloon::MakeTickets(const TownState& town) const {
    std::vector<TicketInfo> tickets;
    if (town.HasNoOffers()) return tickets;
    const auto say = [](const char* key) { return Localization::GetString(key); };
    const Campaign::CampaignData& data = town.Data;
    const Campaign::TenantData& player = town.Player();
    // Adds a ticket for one of the saloon's two games. It shows cards or dice instead of a face, because the same
    // character runs both games.
    const auto invitePlayer = [&](const char* label, TicketAction action, std::string text, const char* picture) {
        tickets.push_back(MakeTicket(label, action, picture, std::move(text), "ticket_play"));
        tickets.back().IsNew = true;
    };
    if (town.IsDue(Due::Cards)) {
        invitePlayer("saloon_higherlower", TicketAction::PlayHigherLower,
                     Localization::GetString("offer_saloon_hogerlager",
                                             {"cost", FormatPrice(static_cast<int>(data.GetHigherLowerCost())), "prize",
                                              FormatPrice(static_cast<int>(data.GetHigherLowerPrize()))}),
                     "cards");
    }
    if (town.IsDue(Due::Dice)) {
        const int stake = town.Save.DiceOnTable ? town.Save.DiceOnTable->Stake : GetDiceStake(data).value_or(0);
        invitePlayer("saloon_dice", TicketAction::PlayDice,
                     Localization::GetString("offer_saloon_dicegame", {"cost", FormatPrice(stake)}), "dice");
    }
    if (town.HasLandAuctionAhead() && player.Diamonds > 0 && !player.UsedDiamond) {
        tickets.push_back(Invite("saloon_prospect", TicketAction::UseDiamond, "dravik", say("offer_saloon_prospect")));
    }
    if (!town.HasLandAhead()) return tickets;
    if (const auto& dynamite = data.DynamiteOffer) {
        tickets.push_back(
            Invite("saloon_dynamite", TicketAction::BuyDynamite, "miner",
                   Localization::GetString("offer_saloon_dynamite", {"amount", std::to_string(dynamite->Amount),
                                                                     "price", FormatMoney(dynamite->Price)})));
        tickets.back().Price = dynamite->Price;
        tickets.back().CanPay = data.ActivePlayerSpendableMoney() >= dynamite->Price;
    }
    if (data.ReadyToPlayDeepMode()) return tickets;
    for (const Campaign::SaloonOffer& offer : data.SaloonOffers) {
        const auto* definition = FindDefinition(town, offer);
        const auto& bought = player.PurchasedSaloonOfferIDs;
        const bool isTaken = std::ranges::find(bought, offer.ID) != bought.end();
        // Skips deals that are useless, for example because the player owns a better invention.
        if (!definition || !data.IsUseful(offer, player)) continue;
        const auto& seen = town.Save.SeenSaloonOffers;
        TicketInfo ticket =
            Invite("saloon_offer", TicketAction::TakeOffer, FindRegular(definition->Guy), SaloonOfferText(town, offer));
        ticket.Subject = std::to_string(offer.ID);
        ticket.Price = offer.Price;
        ticket.CanPay = data.ActivePlayerSpendableMoney() >= offer.Price;
        ticket.IsDone = isTaken;
        ticket.IsNew = std::ranges::find(seen, offer.DefinitionName) == seen.end();
        tickets.push_back(std::move(ticket));
    }
    return tickets;
}

std::string Saloon::GetSheetText(const TownState& town) const {
    const std::string text = BuildingOffers::GetSheetText(town);
    const bool isOpen = town.GetStage(type) == BuildingStage::Open && !town.HasNoOffers() && !town.IsOver();
    const auto isDeal = [](const TicketInfo& ticket) {
        return ticket.Label != "saloon_higherlower" && ticket.Label != "saloon_dice";
    };
    const std::vector<TicketInfo> tickets = GetTickets(town);
    if (!isOpen || town.Data.ReadyToPlayDeepMode() || std::ranges::any_of(tickets, isDeal)) return text;
    const auto& deals = town.Definition().SaloonOffers;
    const auto first = std::ranges::min_element(deals, {}, &Campaign::SaloonOfferDefinition::StartingOccasion);
    const int year = first == deals.end() ? 0 : Fix32::FloorToInt(first->StartingOccasion);
    const bool hasGames = town.IsDue(Due::Cards) || town.IsDue(Due::Dice);
    if (year > town.Data.Occasion) return Localization::GetString("saloon_quiet_until", {"year", FormatYear(year)});
    return Localization::GetString(hasGames ? "saloon_only_games" : "narrative_saloon_nothing");
}

bool Saloon::WantsAttention(const TownState& town) const {
    if (town.IsOver() || town.Data.ReadyToPlayDeepMode() || town.IsNew(type)) return false;
    const auto& seen = town.Save.SeenSaloonOffers;
    return town.IsDue(Due::Cards) || town.IsDue(Due::Dice) ||
           std::ranges::any_of(town.Data.SaloonOffers, [&](const Campaign::SaloonOffer& offer) {
               return std::ranges::find(seen, offer.DefinitionName) == seen.end() && town.IsDue(offer);
           });
}

}  // namespace Gushmere::Client
