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
    std::vector<TicketInfo> tickets;
    const Campaign::CampaignData& data = town.Data;
    const bool isIslandAhead = town.Definition().ShouldGiftBonusIslandWhenWon && !data.BonusIslandPlayed;
    if (data.IsEndGame() && !isIslandAhead) tickets.push_back(OfferTotalReport());
    if (town.IsOver()) return tickets;
    if (town.HasLoans()) {
        tickets.push_back(
            MakeTicket("bank_loan", TicketAction::OpenLoan, "loan", DescribeLoan(town, town.Player().LoanUnits)));
        tickets.back().IsNew = town.NeedsMoney();
        tickets.back().ActsImmediately = true;
    }
    if (town.Player().Diamonds > 0) {
        const std::string amount = FormatMoney(data.DiamondOffer);
        tickets.push_back(MakeTicket("bank_diamonds", TicketAction::SellDiamond, "diamond",
                                     Localization::GetString("narrative_bank_diamonds", {"amount", amount}),
                                     "button_sell"));
    }
    if (data.Occasion >= REPORT_OCCASION_FIRST && town.Save.LastLevelStats) {
        tickets.push_back(MakeTicket("bank_excerpt", TicketAction::ShowLastReport, "report",
                                     Localization::GetString("narrative_bank_excerpt"), "tooltip_street_goto_excerpt"));
    }
    return tickets;
}

bool Bank::WantsAttention(const TownState& town) const {
    return !town.IsOver() && town.HasLoans() && !town.Data.ReadyToPlayDeepMode() && town.NeedsMoney();
}

}  // namespace Gushmere::Client
