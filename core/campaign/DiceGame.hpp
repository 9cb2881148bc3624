#pragma once
#include <utility>
#include <vector>

#include "core/maths/LCPrng.hpp"

namespace Gushmere::Campaign {

// Five dice, three throws. Dice locked after a throw are kept for good by the next one.
class DiceGame {
public:
    static constexpr int NUM_DICE = 5;
    static constexpr int NUM_ROUNDS = 3;

    std::vector<int> LockedInDice;                // values kept from earlier throws
    std::vector<int> CurrentLockedInDiceIndices;  // of the last throw
    std::vector<int> ThrownDice;                  // the last throw

    explicit DiceGame(int seed) : random(LCPrng::GushmereClassic(seed)) {}
    explicit DiceGame(uint64_t seed) : random(LCPrng::GushmereClassic(seed)) {}
    // One that was left: `seed` is where it goes on.
    DiceGame(uint64_t seed, int round, std::vector<int> kept, std::vector<int> thrown)
        : LockedInDice(std::move(kept)),
          ThrownDice(std::move(thrown)),
          random(LCPrng::GushmereClassic(seed)),
          round(round) {}

    const std::vector<int>& DoPlayerTurn();  // after the last round, the last throw again
    void LockDice(int index);
    void UnlockDice(int index);
    bool IsDiceLocked(int index) const;
    int Round() const { return round; }
    uint64_t Seed() const { return random.Seed; }  // where the next game goes on

private:
    void ThrowDice();
    LCPrng random;
    int round = 0;
};

}  // namespace Gushmere::Campaign
