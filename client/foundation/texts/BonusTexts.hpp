#pragma once
#include <string>
#include <vector>

#include "core/level/LevelStats.hpp"

namespace Gushmere::Client {

struct ShownBonus {
    std::string Text;
    double Amount;
    bool IsRefund;  // money that came back for the land, which is no reward
};

// The bonuses that aren't 0, in the order of the report.
std::vector<ShownBonus> ListBonuses(const LevelBonuses& bonuses);

}  // namespace Gushmere::Client
