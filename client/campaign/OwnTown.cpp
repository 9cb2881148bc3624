#include <algorithm>
#include <stdexcept>

#include "client/campaign/TownState.hpp"
#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

bool OwnTown::HasNoOffers() const { return Data.GameOver() || (Kind().ClosesAfterEnd && HasWon()); }

bool OwnTown::IsBonusIslandDue() const {
    return HasWon() && !Data.BonusIslandPlayed && !GiftedBonusIsland && Definition().ShouldGiftBonusIslandWhenWon;
}

const char* OwnTown::GetScreen(Due what) const {
    const std::string& exchange = Definition().StockExchange;
    switch (what) {
        case Due::Land:
            return "screens/land_auction";
        case Due::Shares:
            return exchange == "vantrel"  ? "screens/stocks_vantrel"
                   : exchange == "sealed" ? "screens/stocks_sealed"
                                          : "screens/stocks_clock";
        case Due::Cards:
            return "screens/higher_lower";
        case Due::Dice:
            return "screens/dice";
    }
    throw std::logic_error("unknown value of Due");
}

std::string OwnTown::GetObstacle() const {
    const auto say = [](const char* key) { return Localization::GetString(key); };
    const bool hasAll = Data.BonusIslandPlayed || !Definition().ShouldGiftBonusIslandWhenWon;
    if (HasWon() && hasAll) return say("narrative_welcome_playwagon_afterisland");
    if (Data.ReadyToPlayDeepMode()) return say("narrative_welcome_playwagon_deepmode_ready");
    if (Data.GetStocks() != 0 && !HasWon()) return say("narrative_welcome_playwagon_notexchanged");
    if (HasWon() || !Data.LandAuctionFinished()) return say("narrative_welcome_playwagon_notaucted");
    return {};
}

// Returns whether the player will still reach the bonus island, as a reward for winning or for collecting all
// artefacts.
bool OwnTown::IsIslandAhead() const {
    if (Data.BonusIslandPlayed || !Definition().BonusIslandInput) return false;
    if (Definition().ShouldGiftBonusIslandWhenWon) return HasWon();
    const auto& artifacts = Definition().Artifacts;
    return !artifacts.empty() && std::ranges::all_of(artifacts, [this](const Campaign::Artifact& one) {
        const auto owned = Player().Artifacts.find(one.Name);
        return owned != Player().Artifacts.end() && owned->second > 0;
    });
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
            // An interrupted game can always be continued: its stake is already paid.
            return Save.DiceOnTable || GetDiceStake(Data);
    }
    return false;
}

}  // namespace Gushmere::Client
