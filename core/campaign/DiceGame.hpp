#pragma once
#include <utility>
#include <vector>

#include "core/maths/LCPrng.hpp"

namespace Gushmere::Campaign {

// A game with five dice and three throws. Dice that are locked after a throw stay locked for the rest of the game.
class DiceGame {
public:
    static constexpr int NUM_DICE = 5;
    static constexpr int NUM_ROUNDS = 3;

    std::vector<int> LockedInDice;                // the values of dice locked after earlier throws
    std::vector<int> CurrentLockedInDiceIndices;  // the indices of dice locked after the last throw
    std::vector<int> ThrownDice;                  // the values of the last throw

    explicit DiceGame(int seed) : random(LCPrng::GushmereClassic(seed)) {}
    explicit DiceGame(uint64_t seed) : random(LCPrng::GushmereClassic(seed)) {}
    // Continues an interrupted game. `seed` is the generator's state at that point.
    DiceGame(uint64_t seed, int round, std::vector<int> kept, std::vector<int> thrown)
        : LockedInDice(std::move(kept)),
          ThrownDice(std::move(thrown)),
          random(LCPrng::GushmereClassic(seed)),
          round(round) {}

    const std::vector<int>& DoPlayerTurn();  // throws the dice; after the last round, returns the last throw
    void LockDice(int index);
    void UnlockDice(int index);
    bool IsDiceLocked(int index) const;
    int Round() const { return round; }
    uint64_t Seed() const { return random.Seed; }  // the seed for the next game

private:
    void ThrowDice();
    LCPrng random;
    int round = 0;
};

}  // namespace Gushmere::Campaign
