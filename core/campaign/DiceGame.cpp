/*
 * Plays the throws of a dice game. Between two throws, locking marks positions in the last throw;
 * the next throw turns these marks into kept values and rolls only the remaining dice.
 */
#include "core/campaign/DiceGame.hpp"

#include <algorithm>

namespace Gushmere::Campaign {

const std::vector<int>& DiceGame::DoPlayerTurn() {
    if (round < NUM_ROUNDS) ThrowDice();
    return ThrownDice;
}

void DiceGame::ThrowDice() {
    // Copies the values before ThrownDice is cleared, because the indices refer to that throw.
    for (const int index : CurrentLockedInDiceIndices)
        LockedInDice.push_back(ThrownDice.at(static_cast<size_t>(index)));
    CurrentLockedInDiceIndices.clear();
    ThrownDice.clear();
    const int dice = NUM_DICE - static_cast<int>(LockedInDice.size());
    for (int i = 0; i < dice; ++i) ThrownDice.push_back(random.IntRange(1.0f, 6.0f));
    ++round;
}

void DiceGame::LockDice(int index) {
    // A negative index becomes a huge size_t and is rejected too.
    if (!IsDiceLocked(index) && static_cast<size_t>(index) < ThrownDice.size()) {
        CurrentLockedInDiceIndices.push_back(index);
    }
}

void DiceGame::UnlockDice(int index) { std::erase(CurrentLockedInDiceIndices, index); }

bool DiceGame::IsDiceLocked(int index) const {
    return std::ranges::find(CurrentLockedInDiceIndices, index) != CurrentLockedInDiceIndices.end();
}

}  // namespace Gushmere::Campaign
