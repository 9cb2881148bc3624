#include <algorithm>

#include "base/Chance.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/town/offers/BuildingOffers.hpp"

namespace Gushmere::Client {

constexpr const char* AimTicket = "townhall_aim";
constexpr int NewTips = 6;  // the year in which the mayor's tips are marked as new, if they begin then

std::string TownHall::ExplainGoal(const TownState& town) {
    if (const Campaign::TenantData* winner = town.FindWinner()) {
        return Localization::GetString("townhall_aim_decided", {"name", town.GetNameOf(*winner)});
    }
    const int first = town.GetFirstShareOccasion(), last = town.Definition().GetMaxOccasions();
    const int coming = town.CountSharesToCome();
    int sold = 0;
    for (const Campaign::TenantData& tenant : town.Data.Tenants) sold += tenant.Stocks;
    const bool isAhead = town.Data.Occasion < first;
    const char* key = isAhead                 ? "townhall_aim_ahead"
                      : town.Data.IsEndGame() ? "townhall_aim_final"
                      : coming > 0            ? (town.Data.Occasion < last ? "townhall_aim_now" : "townhall_aim_last")
                                              : "townhall_aim_sold";
    std::string text =
        Localization::GetStringWithOptionalValues(key, {"year", FormatYear(first), "last", FormatYear(last), "sold",
                                                        std::to_string(sold), "unsold", std::to_string(coming)});
    // Explains in advance how shares are sold, so that players can save money for them.
    if (isAhead) text += "<br>" + Localization::GetString("townhall_sale_" + town.Definition().StockExchange);
    text += "<br>";
    for (const Campaign::TenantData& tenant : town.Data.Tenants) {
        if (tenant.Away) continue;
        text += "<br>" + Localization::GetString("townhall_aim_owner", {"name", town.GetNameOf(tenant), "share",
                                                                        std::to_string(tenant.Stocks)});
    }
    return text;
}

std::vector<TicketInfo> TownHall::MakeTickets(const TownState& town) const {
    std::vector<TicketInfo> tickets;
    const Campaign::CampaignData& data = town.Data;
    const int firstTips = town.Kind().FirstMayorsTips;
    const auto add = [&](const char* label, TicketAction action, const char* picture, const char* words,
                         const char* confirm, bool isNew = false) {
        tickets.push_back(MakeTicket(label, action, picture, Localization::GetString(words), confirm));
        tickets.back().IsNew = isNew;
    };
    if (town.HasRecap()) {
        const bool isRare = Base::RandomBelow(1000) == 0;
        add("townhall_recap", TicketAction::OpenLevelRecap, "report",
            isRare ? "narrative_welcome_townhall_recap_yes" : "narrative_welcome_townhall_recap",
            "tooltip_street_goto_excerpt");
    }
    if (const auto& past = town.Save.MultiplayerData; past && !past->OccasionRecaps.empty()) {
        add("townhall_overview", TicketAction::OpenOverview, "report", "narrative_welcome_townhall_overview",
            "tooltip_street_goto_totalexcerpt");
    }
    if (data.Occasion >= firstTips) {
        add("townhall_mayorstips", TicketAction::MayorsTips, "tips", "narrative_welcome_townhall_mayorstips",
            "tooltip_street_goto_mayorstips", data.Occasion == NewTips && firstTips == NewTips);
    }
    if (town.IsDue(Due::Land)) {
        const char* text = town.IsBonusIslandDue()     ? "narrative_welcome_townhall_gift"
                           : town.Player().HasEstate() ? "narrative_welcome_townhall_auction_ownedland"
                           : data.Occasion == 1        ? "narrative_welcome_townhall_distribution"
                                                       : "narrative_welcome_townhall_auction";
        add("townhall_auction", TicketAction::LandAuction, "land", text, "tooltip_street_goto_distribution",
            !town.Player().HasEstate());
    }
    if (town.IsDue(Due::Shares)) {
        const bool isOver = data.GetStocks() == 0;  // true if the player can't bid for more shares this year
        add("townhall_stockexchange", isOver ? TicketAction::None : TicketAction::StockAuction, "stocks",
            isOver ? "narrative_welcome_townhall_stockexchangedone" : "narrative_welcome_townhall_stockexchange",
            "tooltip_street_goto_stockexchange", true);
    }
    if (!town.IsInitialTutorial && town.HasIntroductions() && !town.HasLost() && !town.HasWon())
        tickets.push_back(MakeTicket(AimTicket, TicketAction::None, "stocks", ExplainGoal(town)));
    // Offers the report about the whole campaign, unless the story continues on the bonus island.
    if (data.IsEndGame() && town.HasWon() && !town.Kind().HidesIsland) tickets.push_back(OfferTotalReport());
    return tickets;
}

bool TownHall::WantsAttention(const TownState& town) const { return town.IsDue(Due::Land) || town.IsDue(Due::Shares); }

// Returns the campaign's winner if they have replaced the mayor, otherwise null.
const Campaign::TenantData* TownHall::FindSubstitute(const TownState& town) const {
    return town.Kind().WinnerIsMayor && town.Data.IsEndGame() ? town.FindWinner() : nullptr;
}

std::string TownHall::GetSheetText(const TownState& town) const {
    const auto say = [](const char* key) { return Localization::GetString(key); };
    const Campaign::CampaignData& data = town.Data;
    if (FindSubstitute(town)) return say("narrative_welcome_townhall_dlc_endgame");
    if (data.ReadyToPlayDeepMode()) return say("narrative_welcome_townhall_deepmode");
    const auto isBusiness = [](const TicketInfo& ticket) { return ticket.Label != AimTicket; };
    if (std::ranges::none_of(GetTickets(town), isBusiness)) return say("narrative_welcome_townhall_nothing");
    if (data.Occasion == 1 && town.IsInitialTutorial) return say("narrative_new_townhall_onclick");
    return BuildingOffers::GetSheetText(town);
}

}  // namespace Gushmere::Client
