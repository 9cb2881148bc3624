#include "client/town/OnlineSeats.hpp"

#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/town/offers/PlayWagon.hpp"

namespace Gushmere::Client {

SeatStatus GetSeatStatus(const MultiplayerCampaign& online, const Campaign::CampaignData& data, int playerID) {
    if (!online.CurrentPlayerStatus()) return {.IsLoading = true};
    const auto& all = online.LastCampaignStatus->PlayerStatuses;
    const auto seat = std::ranges::find(all, playerID, &MultiplayerCampaign::PlayerStatus::PlayerID);
    if (seat == all.end()) return {.IsLoading = true};
    if (seat->IsBot) return {.IsBot = true};
    // If the player has already bought land this year, the pending auctions are those of the next year.
    const int occasion = online.DisplayOccasion() + (data.ActivePlayer().HasEstate() ? 1 : 0);
    const int last = data.Campaign->GetMaxOccasions() + 1;
    const bool hasAuctions = occasion != 1;
    const bool needsLand = hasAuctions && occasion < last && seat->LatestLandOccasion < occasion;
    const bool needsStocks = hasAuctions && seat->LatestStockOccasion < occasion;
    const bool isOnLand = hasAuctions && !needsLand && !needsStocks && seat->LatestLevelPlayedOccasion == occasion;
    const bool isPlaying = (seat->LatestLevelPlayedOccasion < occasion - 1 || isOnLand) && occasion <= last;
    const bool isDecided = online.ActivePlayers().size() == 1 ||
                           std::ranges::any_of(data.Tenants, [](const auto& one) { return one.HasMajority(); });
    const bool hasNothingToDo = !needsStocks && !needsLand && !isPlaying && seat->UserID != -1;
    if (isDecided || seat->KnockoutOccasion > 0 || hasNothingToDo) return {.Finished = true};
    if (seat->UserID == -1) return {};  // a free seat has no pending actions
    if (isPlaying) return {.PlayingLevel = true};
    return {.LandAuctionRequired = needsLand, .StockAuctionRequired = needsStocks};
}

// Returns the warning about losing the seat; empty if the game has no time limit.
static std::string DescribeSeatLoss() {
    constexpr int64_t Hour = 3600 * DateTime::TicksPerSecond;
    const auto& games = MultiplayerManager::Instance()->LastActiveCampaigns;
    const auto own =
        std::ranges::find(games, CampaignManager::Instance()->MultiplayerGameID, &Models::ActiveCampaign::ID);
    const int64_t left = own == games.end() ? 0 : (own->TurnEnd - DateTime::Now().Ticks) / Hour;
    constexpr int64_t Year = 24 * 365;
    if (left < 1 || left > Year) return Localization::GetString("mp_leave_kick_message");
    return Localization::GetString("mp_leave_kick_message_hours", {"hours", std::to_string(left)});
}

std::string GetLeaveWarning(const TownState& town) {
    if (town.IsSeatLostOnLeaving()) return DescribeSeatLoss();
    if (!town.BlocksOthers()) return {};
    std::string steps;
    const auto add = [&](const char* key) {
        const std::string step = Localization::GetString(key);
        steps =
            steps.empty() ? step : Localization::GetString("mp_leave_message_both", {"first", steps, "second", step});
    };
    if (town.IsDue(Due::Land)) add("mp_leave_message_land");
    if (town.IsDue(Due::Shares)) add("mp_leave_message_stocks");
    if (AllowedStart(town).MayStart) add("mp_leave_message_level");
    return steps.empty() ? "" : Localization::GetString("mp_leave_message", {"steps", steps});
}

}  // namespace Gushmere::Client
