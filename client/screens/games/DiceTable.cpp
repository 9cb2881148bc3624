#include "client/screens/games/DiceTable.hpp"

#include <cstdlib>
#include <numeric>

namespace Gushmere::Client {

static int Sum(const std::vector<int>& dice) { return std::accumulate(dice.begin(), dice.end(), 0); }

bool DiceTable::MayThrow() const {
    if (isPaid) return !IsOver() && CountKept() < Campaign::DiceGame::NUM_DICE;
    const auto stake = GetDiceStake(data);
    return stake && data.ActivePlayerSpendableMoney() >= *stake;
}

bool DiceTable::Throw() {
    if (!MayThrow()) return false;
    Campaign::TenantData& player = data.ActivePlayer();
    if (!isPaid) {
        cost = *GetDiceStake(data);
        isPaid = true;
        player.AddMoney(-cost);
        ++data.DiceGamesPlayed;
    }
    Game.DoPlayerTurn();
    data.DiceSeed = Game.Seed();
    if (GetResult() == Result::Won) player.AddMoney(GetPrize());
    if (GetResult() == Result::MoneyBack) player.AddMoney(cost);
    return true;
}

std::optional<DiceOnTable> DiceTable::GetSavedState() const {
    if (!isPaid || IsOver()) return std::nullopt;
    return DiceOnTable{cost, Game.Round(), Game.LockedInDice, Game.ThrownDice};
}

int DiceTable::CountKept() const {
    return static_cast<int>(Game.LockedInDice.size() + Game.CurrentLockedInDiceIndices.size());
}

int DiceTable::Total() const { return Sum(Game.LockedInDice) + Sum(Game.ThrownDice); }

DiceTable::Result DiceTable::GetResult() const {
    if (Game.Round() > 0 && Total() == Goal) return Result::Won;
    if (Game.Round() < Campaign::DiceGame::NUM_ROUNDS) return Result::None;
    return std::abs(Total() - Goal) == 1 ? Result::MoneyBack : Result::Lost;
}

}  // namespace Gushmere::Client
