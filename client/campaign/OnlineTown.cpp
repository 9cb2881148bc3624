#include <algorithm>
#include <stdexcept>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TownState.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Client {

std::unique_ptr<const OnlineTown> OnlineTown::Now() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    auto* data = campaigns.CampaignData();
    if (!data || !campaigns.IsOnline()) return nullptr;
    return std::make_unique<OnlineTown>(*data, *campaigns.CampaignSave, *MultiplayerCampaign::Instance());
}

// Returns the tenant who has won, or null.
const Campaign::TenantData* OnlineTown::FindWinner() const {
    const auto* winner = Online.FindWinner();
    if (!winner) return nullptr;
    const auto seat = static_cast<size_t>(winner - Online.LastOccasionData->PlayerInfo.data());
    return seat < Data.Tenants.size() ? &Data.Tenants[seat] : nullptr;
}

bool OnlineTown::HasWon() const { return Online.PlayerWon(); }
bool OnlineTown::HasLost() const { return Online.PlayerLost(); }
bool OnlineTown::IsOver() const { return Online.IsEndgame() || HasWon() || HasLost(); }

bool OnlineTown::HasNoOffers() const {
    const auto* player = Online.CurrentPlayerInfo();
    return Player().Away || Data.IsEndGame() || (player && player->KnockoutOccasion);
}

// Returns whether an action is available in online towns. Servers don't support some actions, and the total report
// isn't needed, because the town hall shows all earlier years.
bool OnlineTown::Allows(TicketAction what) const {
    using enum TicketAction;
    return what != UseDiamond && what != BuyDynamite && what != OpenWaterMap && what != MayorsTips &&
           what != ShowTotalReport;
}

// Returns true at the end of the game, when everybody is at the station.
bool OnlineTown::AreBuildingsClosed() const { return Online.FindWinner(); }

// Returns the layout of the screen for an activity. Online auctions have their own screens, because bids are sealed and
// the server determines the result.
const char* OnlineTown::GetScreen(Due what) const {
    if (what == Due::Land) return "screens/land_auction_online";
    if (what == Due::Shares) return "screens/stocks_online";
    throw std::logic_error("no game is played for money online");
}

std::string OnlineTown::GetObstacle() const {
    const auto say = [](const char* key) { return Localization::GetString(key); };
    if (HasWon()) return say("narrative_welcome_playwagon_afterisland");
    if (HasLost()) return say("narrative_welcome_playwagon_loser_mp");
    if (IsOver()) return say("playwagon_mp_endgame");
    if (!Player().HasEstate() && !Online.OfferedLand()) return say("narrative_welcome_playwagon_nolandoffer");
    if (Data.GetStocks() >= 1 && !Online.PlayerMadeStockBid()) return say("narrative_welcome_playwagon_nostockoffer");
    if (!Player().HasEstate()) {
        if (!Online.HasFreeSeat()) return say("narrative_welcome_playwagon_waitland");
        return MultiplayerCampaign::DescribeFreeSeats("playwagon_mp_free_seat",
                                                      {Online.LastCampaignStatus->SeatsFilled});
    }
    return Data.ReadyToPlayDeepMode() ? say("narrative_welcome_playwagon_deepmodeready") : "";
}

// Returns whether the player can still do this activity this year. Online campaigns have no card and dice games.
bool OnlineTown::IsDue(Due what) const {
    const auto* player = Online.CurrentPlayerStatus();
    const bool isPlaying = player && player->PlayerOccasion != 1 && player->KnockoutOccasion <= 0;
    if (!isPlaying || Online.FindWinner()) return false;
    switch (what) {
        case Due::Land:
            return !Online.OfferedLand() && !Online.IsEndgame();
        case Due::Shares:
            return !Online.PlayerMadeStockBid() && Online.LastOccasionData &&
                   Online.LastOccasionData->CurrentStocks > 0;
        default:
            return false;
    }
}

int OnlineTown::GetCredit() const { return std::max(0, Multiplayer::MpCampaign::LOANUNITS_MAX - Player().LoanUnits); }

std::optional<int> OnlineTown::GetRivalMoneyOccasion() const {
    int told = Online.GetRecapOccasion();
    if (!Online.CurrentPlayerStatus() || told >= Definition().GetMaxOccasions()) return std::nullopt;
    while (told > 0 && !Online.FindRecap(told)) --told;  // the newest recap may not have arrived yet
    return told + 1;
}

// Returns whether a complete recap exists. The newest one is complete when the player has entered a later year or was
// knocked out.
bool OnlineTown::HasRecap() const {
    if (!Online.LastOccasionData) return false;
    const int latest = Online.GetRecapOccasion();
    const auto* player = Online.CurrentPlayerInfo();
    const bool isOut = player && player->KnockoutOccasion;
    return Online.FindRecap(latest) && (isOut || latest < Online.LastOccasionData->PlayerOccasion);
}

int OnlineTown::GetUserOf(const Campaign::TenantData& tenant) const {
    const auto seat = static_cast<size_t>(Data.IndexOf(tenant));
    const auto& seen = Online.LastOccasionData;
    return seen && seat < seen->PlayerInfo.size() ? seen->PlayerInfo[seat].UserID : -1;
}

// Returns whether the player would lose the seat by leaving. In the first year of a public game, the seat becomes free
// for others, unless all other seats are AIs.
bool OnlineTown::IsSeatLostOnLeaving() const {
    return Online.QueueType != Multiplayer::Models::QueueType::Private && Data.Occasion == 1 &&
           (BlocksOthers() || Online.HasFreeSeat());
}

bool OnlineTown::BlocksOthers() const {
    const auto* player = Online.CurrentPlayerStatus();
    return !player || std::ranges::any_of(Online.LastCampaignStatus->PlayerStatuses, [&](const auto& one) {
        return &one != player && one.UserID != -1 && !one.IsBot;
    });
}

// Returns the name on the tenant's card. The names of users may be unknown at first and arrive later.
std::string OnlineTown::GetNameOf(const Campaign::TenantData& tenant) const {
    const auto seat = static_cast<size_t>(Data.IndexOf(tenant));
    const bool isNameless = &tenant == &Player() && MultiplayerManager::Instance()->Session.Username.empty();
    if (isNameless || !Online.LastOccasionData || seat >= Online.LastOccasionData->PlayerInfo.size()) {
        return TownState::GetNameOf(tenant);
    }
    return Online.GetUserName(Online.LastOccasionData->PlayerInfo[seat]);
}

// Returns the year that the town shows. For a player who was knocked out, this is the year that the others have
// reached.
int OnlineTown::GetShownOccasion() const {
    if (!Online.PlayerKnockedOut()) return Data.Occasion;
    // The winner, who is alone now, doesn't go on to the year that DisplayOccasion expects next.
    return Online.DisplayOccasion() - (Online.FindWinner() ? 1 : 0);
}

bool OnlineTown::AreAuctionsOver() const {
    return TownState::AreAuctionsOver() || (Online.OfferedLand() && Online.PlayerMadeStockBid());
}

}  // namespace Gushmere::Client
