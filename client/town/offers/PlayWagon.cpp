#include "client/town/offers/PlayWagon.hpp"

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"

namespace Gushmere::Client {

namespace {

constexpr const char* Nothing = nullptr;

// Why an online player has to wait; nothing if he needn't.
const char* GetOnlineObstacle(const TownState& town) {
    const MultiplayerCampaign& online = *town.Online;
    if (town.HasWon()) return "narrative_welcome_playwagon_afterisland";
    if (town.HasLost()) return "narrative_welcome_playwagon_loser_mp";
    if (town.IsOver()) return "playwagon_mp_endgame";
    if (!town.Player().HasEstate() && !online.OfferedLand()) return "narrative_welcome_playwagon_nolandoffer";
    if (town.Data.GetStocks() >= 1 && !online.PlayerMadeStockBid()) return "narrative_welcome_playwagon_nostockoffer";
    if (!town.Player().HasEstate()) {
        return online.HasFreeSeat() ? "playwagon_mp_free_seat" : "narrative_welcome_playwagon_waitland";
    }
    return Nothing;
}

const char* GetObstacle(const TownState& town) {
    const Campaign::CampaignData& data = town.Data;
    const bool hasAll = data.BonusIslandPlayed || !town.Definition().ShouldGiftBonusIslandWhenWon;
    if (town.HasWon() && hasAll) return "narrative_welcome_playwagon_afterisland";
    if (data.ReadyToPlayDeepMode()) return "narrative_welcome_playwagon_deepmode_ready";
    if (data.GetStocks() != 0 && !town.HasWon()) return "narrative_welcome_playwagon_notexchanged";
    return Nothing;
}

}  // namespace

StartAnswer AllowedStart(const TownState& town) {
    const Campaign::CampaignData& data = town.Data;
    const int cost = data.ActivePlayerLevelStartingMoney(), money = town.Player().Money();
    const auto refuse = [](const char* key) { return StartAnswer{.Text = Localization::GetString(key)}; };
    if (!town.Online) {
        if (town.HasLost()) return {.Text = Localization::GetString("playwagon_again"), .MayBeginAnew = true};
        if (town.IsStranded()) return {.Text = Localization::GetString("fest_stranded"), .MayBeginAnew = true};
        if (town.IsInitialTutorial) {
            return {.Text = Localization::GetString("narrative_welcome_playwagon_free"), .MayStart = true};
        }
        const bool isOver = town.HasWon() && !town.Definition().ShouldGiftBonusIslandWhenWon;
        if (town.GiftedBonusIsland && !data.BonusIslandPlayed && !isOver) {
            return {.Text = Localization::GetString("narrative_welcome_playwagon_winner"), .MayStart = true};
        }
    }
    if (const char* obstacle = town.Online ? GetOnlineObstacle(town) : GetObstacle(town)) return refuse(obstacle);
    if (data.ReadyToPlayDeepMode()) return refuse("narrative_welcome_playwagon_deepmodeready");
    if (!data.LandAuctionFinished() || (!town.Online && town.HasWon() && !data.BonusIslandPlayed)) {
        return refuse("narrative_welcome_playwagon_notaucted");
    }
    const Localization::Values amount{"amount", FormatPrice(cost)};
    if (town.IsBeyondLoans(cost)) {
        return {.Text = Localization::GetString("playwagon_on_credit"), .MayStart = true};
    }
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
