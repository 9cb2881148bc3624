#pragma once
#include <optional>

#include "client/campaign/TownState.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/DiceGame.hpp"

namespace Gushmere::Client {

// Dice for money. Each throw books at once what it costs and brings, whatever is shown of it later: save right after.
class DiceTable {
public:
    static constexpr int Goal = 21;
    enum class Result { None, Won, MoneyBack, Lost };

    // Nothing is paid before the first throw.
    explicit DiceTable(Campaign::CampaignData& data) : Game(data.DiceSeed), data(data) {}
    // Goes on with dice that were left.
    DiceTable(Campaign::CampaignData& data, const DiceOnTable& left)
        : Game(data.DiceSeed, left.Round, left.Kept, left.Thrown), data(data), cost(left.Stake), isPaid(true) {}
    std::optional<DiceOnTable> GetLeft() const;  // to be saved after each throw; none when all is decided

    bool MayThrow() const;
    bool Throw();  // false if it may not be

    int GetCost() const { return isPaid ? cost : GetDiceStake(data).value_or(0); }
    int GetPrize() const { return GetCost() * 3; }
    bool IsPaid() const { return isPaid; }
    int CountKept() const;  // also those chosen now
    int Total() const;      // of all that lie there
    Result GetResult() const;
    bool IsOver() const { return GetResult() != Result::None; }

    Campaign::DiceGame Game;

private:
    Campaign::CampaignData& data;
    int cost = 0;
    bool isPaid = false;
};

}  // namespace Gushmere::Client
