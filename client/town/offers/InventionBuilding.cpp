#include <algorithm>
#include <utility>

#include "client/foundation/content/Rules.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/town/offers/BuildingOffers.hpp"

namespace Gushmere::Client {

// Returns whether an upgrade is no longer for sale. Some Drillfest campaigns sell each upgrade for a limited number of
// years.
static bool IsSaleOver(const TownState& town, const Campaign::CampaignUpgrade& upgrade) {
    const auto& limits = town.Save.DrillfestChallenge;
    return limits && limits->upgradeBuyPeriod > 0 && town.Data.Occasion >= upgrade.Occasion + limits->upgradeBuyPeriod;
}

// Returns whether the upgrade only improves moles, and the player can't get any moles.
static bool IsForLostMoles(const TownState& town, const Campaign::CampaignUpgrade& upgrade) {
    if (!IsUselessWithoutMoles(upgrade.Name, town.Data.CreateLevelConfig(town.Player()))) return false;
    const Campaign::CampaignUpgrade* moles = town.Definition().FindUpgrade("mole");
    return !moles || IsSaleOver(town, *moles);
}

static bool IsOnSale(const TownState& town, const Campaign::CampaignUpgrade& upgrade) {
    return !IsSaleOver(town, upgrade) && town.HasLandAhead() && town.Data.UpgradeAvailable(upgrade, town.Player()) &&
           !IsForLostMoles(town, upgrade);
}

// Returns whether an upgrade will be sold in a later year. Upgrades that depend on an unavailable one don't count.
static bool IsComing(const TownState& town, const Campaign::CampaignUpgrade& upgrade) {
    return upgrade.Occasion > town.Data.Occasion && !IsForLostMoles(town, upgrade) &&
           std::ranges::all_of(town.Definition().Upgrades, [&](const Campaign::CampaignUpgrade& other) {
               const bool isNeeded =
                   std::ranges::find(upgrade.UpgradeRequirements, other.Name) != upgrade.UpgradeRequirements.end();
               return !isNeeded || town.Player().OwnsUpgrade(other.Name) || other.Occasion > town.Data.Occasion ||
                      IsOnSale(town, other);
           });
}

static TicketInfo OfferUpgrade(const TownState& town, const Campaign::CampaignUpgrade& upgrade) {
    const auto& seen = town.Save.SeenUpgrades;
    const bool isOwned = town.Player().OwnsUpgrade(upgrade.Name);
    std::string text = Localization::GetString(upgrade.DescriptionLocalization());
    if (IsUselessWithoutMoles(upgrade.Name, town.Data.CreateLevelConfig(town.Player())))
        text += "\n" + Localization::GetString("invention_lacks_moles");
    return {.Label = upgrade.Building + "_" + upgrade.Name,
            .Action = isOwned ? TicketAction::None : TicketAction::BuyUpgrade,
            .ButtonLabel = Localization::GetString(upgrade.NameLocalization()),
            .SheetText = std::move(text),
            .Picture = {},  // empty, because the picture is found by the upgrade's name
            .ConfirmText = Localization::GetString("tooltip_research"),
            .Subject = upgrade.Name,
            .Price = upgrade.Price,
            .CanPay = town.Data.ActivePlayerSpendableMoney() >= upgrade.Price,
            .IsNew = !isOwned && std::ranges::find(seen, upgrade.Name) == seen.end(),
            .IsDone = isOwned};
}

std::vector<TicketInfo> InventionBuilding::MakeTickets(const TownState& town) const {
    std::vector<TicketInfo> tickets;
    if (town.HasNoOffers()) return tickets;
    const std::string building = NameOf(type);
    for (const Campaign::CampaignUpgrade& upgrade : town.Definition().Upgrades) {
        if (upgrade.Building != building || !IsOnSale(town, upgrade)) continue;
        tickets.push_back(OfferUpgrade(town, upgrade));
    }
    if (!tickets.empty()) tickets.front().Header = Localization::GetString("upgrade_header_available");
    const size_t offered = tickets.size();
    auto owned = town.Data.GetOwnedUpgrades(town.Player());
    std::ranges::reverse(owned);  // the latest purchase comes first
    for (const Campaign::CampaignUpgrade* upgrade : owned) {
        if (upgrade->Building == building) tickets.push_back(OfferUpgrade(town, *upgrade));
    }
    if (tickets.size() > offered) tickets[offered].Header = Localization::GetString("owned_upgrade");
    return tickets;
}

std::string InventionBuilding::GetSheetText(const TownState& town) const {
    const std::string text = BuildingOffers::GetSheetText(town);
    if (town.GetStage(type) != BuildingStage::Open || town.HasNoOffers() || town.IsOver()) return text;
    int next = 0;
    for (const Campaign::CampaignUpgrade& upgrade : town.Definition().Upgrades) {
        if (upgrade.Building != NameOf(type) || town.Player().OwnsUpgrade(upgrade.Name)) continue;
        if (IsOnSale(town, upgrade)) return text;
        if (IsComing(town, upgrade)) next = next ? std::min(next, upgrade.Occasion) : upgrade.Occasion;
    }
    const std::string news = next ? Localization::GetString("upgrade_next_year", {"year", FormatYear(next)})
                                  : Localization::GetString("upgrade_nothing_left");
    return text + "\n" + news;
}

bool InventionBuilding::WantsAttention(const TownState& town) const {
    if (town.IsOver()) return false;
    return std::ranges::any_of(town.Definition().Upgrades, [&](const Campaign::CampaignUpgrade& upgrade) {
        return upgrade.Building == NameOf(type) && upgrade.Occasion == town.Data.Occasion && IsOnSale(town, upgrade);
    });
}

std::string InventionBuilding::GetPurchaseText() const {
    const std::string thanks = Campaign::FindTownBuilding(NameOf(type))->Thanks;
    return thanks.empty() ? "" : Localization::GetString(thanks);
}

std::vector<TicketInfo> WaterBuilding::MakeTickets(const TownState& town) const {
    auto tickets = InventionBuilding::MakeTickets(town);
    const int first = town.Definition().FirstWaterMapOccasion;
    if (first <= 0 || town.Data.Occasion < first || town.Data.ReadyToPlayDeepMode() || town.IsOver()) return tickets;
    tickets.insert(tickets.begin(), {.Label = "water_map",
                                     .Action = TicketAction::OpenWaterMap,
                                     .ButtonLabel = Localization::GetString("water_map"),
                                     .SheetText = Localization::GetString("offer_saloon_water_map"),
                                     .ConfirmText = Localization::GetString("water_map")});
    return tickets;
}

}  // namespace Gushmere::Client
