#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/town/offers/BuildingOffers.hpp"

namespace Gushmere::Client {

static std::string DescribeNextFlight(const TownState& town) {
    const auto& years = town.Definition().DeepmodeOccassions;
    const auto next = std::ranges::find_if(years, [&](int year) { return year > town.Data.Occasion; });
    return next == years.end() ? Localization::GetString("balloon_last_flight")
                               : Localization::GetString("balloon_next_flight", {"year", FormatYear(*next)});
}

TicketInfo Balloon::GetOwnOffer(const TownState& town) const {
    if (town.HasNoOffers() || !town.Data.ReadyToPlayDeepMode()) return {};
    return {.Label = "balloon_start",
            .Action = TicketAction::StartDeepLevel,
            .SheetText = GetSheetText(town),
            .ConfirmText = Localization::GetString("start_digging")};
}

// After the first trip, the tickets show the depth that each tenant has reached.
std::vector<TicketInfo> Balloon::MakeTickets(const TownState& town) const {
    std::vector<TicketInfo> tickets;
    if (town.HasNoOffers() || town.Data.LastDeepModeOccasion <= 0) return tickets;
    for (const Campaign::TenantData& tenant : town.Data.Tenants) {
        const std::string depth = std::to_string(Fix32::FloorToInt(tenant.MaxDepthReached));
        tickets.push_back({.Label = tenant.Name,
                           .ButtonLabel = Localization::GetString("reached_depth_ticket") +
                                          "\n<color=#8D5A2D><size=-5>" +
                                          Localization::GetString("show_depth", {"depth", depth}) + "</size></color>",
                           .Picture = "portrait/" + tenant.Name,
                           .IsInteractable = false});
    }
    return tickets;
}

bool Balloon::WantsAttention(const TownState& town) const { return town.Data.ReadyToPlayDeepMode(); }

std::string Balloon::GetSheetText(const TownState& town) const {
    if (town.GetStage(type) != BuildingStage::Open || town.Data.GameOver()) return BuildingOffers::GetSheetText(town);
    const std::string name = NameOf(type);
    if (town.Data.ReadyToPlayDeepMode()) return Localization::GetString("narrative_ready_" + name);
    const bool hasFlown = town.Data.LastDeepModeOccasion > 0;
    if (town.IsNew(type) && !hasFlown) return Localization::GetString("narrative_iab_" + name);
    return Localization::GetString("narrative_notready_" + name) + "<br>" + DescribeNextFlight(town);
}

BuildingType Balloon::GetSpeaker(const TownState& town) const {
    const bool isFinished = !town.IsNew(type) || town.Data.LastDeepModeOccasion > 0;
    const bool isUsable = town.GetStage(type) == BuildingStage::Open && isFinished;
    return isUsable || town.Data.ReadyToPlayDeepMode() ? type : BuildingType::TOWNHALL;
}

}  // namespace Gushmere::Client
