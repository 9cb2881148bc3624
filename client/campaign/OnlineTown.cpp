#include <algorithm>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TownState.hpp"
#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Client {

// Seats and tenants stand in the same order.
const Campaign::TenantData* OnlineTown::FindWinner() const {
    const auto* winner = Online->FindWinner();
    if (!winner) return nullptr;
    const auto seat = static_cast<size_t>(winner - Online->LastOccasionData->PlayerInfo.data());
    return seat < Data.Tenants.size() ? &Data.Tenants[seat] : nullptr;
}

bool OnlineTown::HasWon() const { return Online->PlayerWon(); }
bool OnlineTown::HasLost() const { return Online->PlayerLost(); }
bool OnlineTown::IsOver() const { return Online->IsEndgame() || HasWon() || HasLost(); }

bool OnlineTown::WithholdsTickets() const {
    const auto* player = Online->CurrentPlayerInfo();
    return Player().Away || Data.IsEndGame() || (player && player->KnockoutOccasion);
}

// Servers know neither of these. Their years are all in the town hall's ledger.
bool OnlineTown::Allows(TicketAction what) const {
    using enum TicketAction;
    return what != UseDiamond && what != BuyDynamite && what != OpenWaterMap && what != MayorsTips &&
           what != ShowTotalReport;
}

// All come together at the train.
bool OnlineTown::AreDoorsShut() const { return Online->FindWinner(); }

const char* OnlineTown::GetObstacle() const {
    if (HasWon()) return "narrative_welcome_playwagon_afterisland";
    if (HasLost()) return "narrative_welcome_playwagon_loser_mp";
    if (IsOver()) return "playwagon_mp_endgame";
    if (!Player().HasEstate() && !Online->OfferedLand()) return "narrative_welcome_playwagon_nolandoffer";
    if (Data.GetStocks() >= 1 && !Online->PlayerMadeStockBid()) return "narrative_welcome_playwagon_nostockoffer";
    if (!Player().HasEstate()) {
        return Online->HasFreeSeat() ? "playwagon_mp_free_seat" : "narrative_welcome_playwagon_waitland";
    }
    return Data.ReadyToPlayDeepMode() ? "narrative_welcome_playwagon_deepmodeready" : nullptr;
}

// Servers know neither game: what is won there would be nobody's money.
bool OnlineTown::IsDue(Due what) const {
    const auto* player = Online->CurrentPlayerStatus();
    const bool isPlaying = player && player->PlayerOccasion != 1 && player->KnockoutOccasion <= 0;
    if (!isPlaying || Online->FindWinner()) return false;
    switch (what) {
        case Due::Land:
            return !Online->OfferedLand() && !Online->IsEndgame();
        case Due::Shares:
            return !Online->PlayerMadeStockBid() && Online->LastOccasionData &&
                   Online->LastOccasionData->CurrentStocks > 0;
        default:
            return false;
    }
}

int OnlineTown::GetCredit() const { return std::max(0, Multiplayer::MpCampaign::LOANUNITS_MAX - Player().LoanUnits); }

std::optional<int> OnlineTown::GetRivalMoneyYear() const {
    const int played = std::min(Data.Occasion - 1, Definition().GetMaxOccasions()), told = Online->GetRecapOccasion();
    if (!Online->CurrentPlayerStatus() || told >= played) return std::nullopt;
    return 1900 + told + 1;
}

// Names come late.
std::string OnlineTown::GetNameOf(const Campaign::TenantData& tenant) const {
    const auto seat = static_cast<size_t>(Data.IndexOf(tenant));
    const bool isNameless = &tenant == &Player() && MultiplayerManager::Instance()->Session.Username.empty();
    if (isNameless || !Online->LastOccasionData || seat >= Online->LastOccasionData->PlayerInfo.size()) {
        return TownState::GetNameOf(tenant);
    }
    return Online->GetUserName(Online->LastOccasionData->PlayerInfo[seat]);
}

// Who is out watches the others' years.
int OnlineTown::GetShownOccasion() const {
    return Online->PlayerKnockedOut() ? Online->DisplayOccasion() : Data.Occasion;
}

bool OnlineTown::AreAuctionsOver() const {
    return TownState::AreAuctionsOver() || (Online->OfferedLand() && Online->PlayerMadeStockBid());
}

}  // namespace Gushmere::Client
