#include <algorithm>

#include "client/campaign/TownState.hpp"

namespace Gushmere::Client {

bool OwnTown::WithholdsTickets() const { return Data.GameOver() || (Kind().ClosesOnceDecided && HasWon()); }

bool OwnTown::IsBonusIslandDue() const {
    return HasWon() && !Data.BonusIslandPlayed && !GiftedBonusIsland && Definition().ShouldGiftBonusIslandWhenWon;
}

bool OwnTown::IsDue(Due what) const {
    switch (what) {
        case Due::Land:
            if (IsBonusIslandDue()) return true;
            return !IsInitialTutorial && !Data.ReadyToPlayDeepMode() && !Data.LandAuctionFinished() && !IsOver();
        case Due::Shares:
            return Data.GetStocks() >= 1 && !Data.ReadyToPlayDeepMode() && !Data.GameOver();
        case Due::Cards:
            return Data.GetCurrentAreaIndex() != -1 && !Definition().HigherLowerCosts.empty() &&
                   !Data.HigherLowerPlayed;
        case Due::Dice:
            return Save.DiceOnTable || GetDiceStake(Data);  // those that lie there are paid for
    }
    return false;
}

}  // namespace Gushmere::Client
