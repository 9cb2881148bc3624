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
bool OnlineTown::IsOver() const { return Online->IsEndgame(); }

bool OnlineTown::WithholdsTickets() const {
    const auto* player = Online->CurrentPlayerInfo();
    return Player().Away || Data.IsEndGame() || (player && player->KnockoutOccasion);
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

bool OnlineTown::AreAuctionsOver() const {
    return TownState::AreAuctionsOver() || (Online->OfferedLand() && Online->PlayerMadeStockBid());
}

}  // namespace Gushmere::Client
