#pragma once
#include <string>
#include <vector>

#include "core/level/LevelStats.hpp"

namespace Gushmere::Client {

struct ShownBonus {
    std::string Text;
    double Amount;
    bool IsRefund;  // whether the money is a refund for the land and not a reward
};

// Returns the bonuses that aren't 0, in the order in which the report lists them.
std::vector<ShownBonus> ListBonuses(const LevelBonuses& bonuses);

// Returns the fine for spilt oil in whole money, rounded up as prices are. The level and its report both show this sum.
int GetShownFine(const LevelStats& stats);

}  // namespace Gushmere::Client
