#include <cmath>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/town/offers/BuildingOffers.hpp"

namespace Gushmere::Client {

int Bank::GetLoanPercentage(const TownState& town, int units) {
    const Campaign::TenantData& player = town.Player();
    return static_cast<int>(std::nearbyint(town.Data.GetTenantInterest(player, units - player.LoanUnits) * 100));
}

int Bank::GetDebt(const TownState& town, int units) {
    return town.Definition().GetTenantDebt(town.Data.GetPurchasedSaloonOffers(town.Player()), units);
}

std::string Bank::DescribeLoan(const TownState& town, int units) {
    const std::string percentage = std::to_string(GetLoanPercentage(town, units));
    return Localization::GetString("narrative_bank_loan", {"percentage", percentage}) + "<br>" +
           Localization::GetString("bank_loan_travels",
                                   {"amount", FormatPrice(town.Data.ActivePlayerLevelStartingMoney())});
}

std::vector<TicketInfo> Bank::MakeTickets(const TownState& town) const {
    const auto say = [](const char* key) { return Localization::GetString(key); };
    std::vector<TicketInfo> tickets;
    const Campaign::CampaignData& data = town.Data;
    if (data.IsEndGame() && (!town.Definition().ShouldGiftBonusIslandWhenWon || data.BonusIslandPlayed)) {
        tickets.push_back({.Label = "bank_totalexcerpt",
                           .Action = TicketAction::ShowTotalReport,
                           .ButtonLabel = say("ticket_bank_totalexcerpt"),
                           .SheetText = say("narrative_bank_totalexcerpt"),
                           .Picture = "ticket/report",
                           .ConfirmText = say("tooltip_street_goto_totalexcerpt")});
    }
    if (town.IsOver()) return tickets;
    if (town.HasLoans()) {
        tickets.push_back({.Label = "bank_loan",
                           .Action = TicketAction::OpenLoan,
                           .ButtonLabel = say("ticket_bank_loan"),
                           .SheetText = DescribeLoan(town, town.Player().LoanUnits),
                           .Picture = "ticket/loan",
                           .ConfirmText = {},
                           .IsNew = town.NeedsMoney(),
                           .ActsImmediately = true});
    }
    if (town.Player().Diamonds > 0) {
        const std::string amount = FormatMoney(data.DiamondOffer);
        tickets.push_back({.Label = "bank_diamonds",
                           .Action = TicketAction::SellDiamond,
                           .ButtonLabel = say("ticket_bank_diamonds"),
                           .SheetText = Localization::GetString("narrative_bank_diamonds", {"amount", amount}),
                           .Picture = "ticket/diamond",
                           .ConfirmText = say("button_sell")});
    }
    if (data.Occasion >= REPORT_OCCASION_FIRST && town.Save.LastLevelStats) {
        tickets.push_back({.Label = "bank_excerpt",
                           .Action = TicketAction::ShowLastReport,
                           .ButtonLabel = say("ticket_bank_excerpt"),
                           .SheetText = say("narrative_bank_excerpt"),
                           .Picture = "ticket/report",
                           .ConfirmText = say("tooltip_street_goto_excerpt")});
    }
    return tickets;
}

bool Bank::WantsAttention(const TownState& town) const {
    return !town.IsOver() && town.HasLoans() && !town.Data.ReadyToPlayDeepMode() && town.NeedsMoney();
}

}  // namespace Gushmere::Client
