#include "client/town/offers/PlayWagon.hpp"

#include <utility>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"

namespace Gushmere::Client {

StartAnswer AllowedStart(const TownState& town) {
    const Campaign::CampaignData& data = town.Data;
    const int cost = data.ActivePlayerLevelStartingMoney(), money = town.Player().Money();
    const auto say = [](const char* key) { return Localization::GetString(key); };
    if (town.CanRestart()) {
        return {.Text = say(town.HasLost() ? "playwagon_again" : "fest_stranded"), .CanRestart = true};
    }
    if (town.IsInitialTutorial) return {.Text = say("narrative_welcome_playwagon_free"), .MayStart = true};
    const bool hasAll = town.HasWon() && !town.Definition().ShouldGiftBonusIslandWhenWon;
    if (town.GiftedBonusIsland && !data.BonusIslandPlayed && !hasAll) {
        return {.Text = say("narrative_welcome_playwagon_winner"), .MayStart = true};
    }
    if (std::string obstacle = town.GetObstacle(); !obstacle.empty()) return {.Text = std::move(obstacle)};
    const Localization::Values amount{"amount", FormatPrice(cost)};
    if (town.IsBeyondLoans(cost)) return {.Text = say("playwagon_on_credit"), .MayStart = true};
    if (cost > money) {
        return {.Text = Localization::GetString("narrative_welcome_playwagon_nomoney", amount), .IsShortOfMoney = true};
    }
    const bool canRepay = town.Player().LoanUnits > 0 && money - cost >= town.Definition().LoanUnitSize;
    return {.Text = Localization::GetString(canRepay ? "startbutton_canpayloans" : "narrative_welcome_playwagon_yes",
                                            amount),
            .MayStart = true,
            .CanRepay = canRepay};
}

}  // namespace Gushmere::Client
