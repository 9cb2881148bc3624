#pragma once
#include <optional>

#include "client/campaign/TownState.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/DiceGame.hpp"

namespace Gushmere::Client {

// The model of the dice game. Each throw changes the campaign's money at once, before it is shown, so save the campaign
// directly afterwards.
class DiceTable {
public:
    static constexpr int Goal = 21;
    enum class Result { None, Won, MoneyBack, Lost };

    // Begins a game of dice. The stake is paid with the first throw.
    explicit DiceTable(Campaign::CampaignData& data) : Game(data.DiceSeed), data(data) {}
    // Continues an interrupted game.
    DiceTable(Campaign::CampaignData& data, const DiceOnTable& left)
        : Game(data.DiceSeed, left.Round, left.Kept, left.Thrown), data(data), cost(left.Stake), isPaid(true) {}
    std::optional<DiceOnTable> GetSavedState() const;  // the state to save after each throw; empty if the game is over

    bool MayThrow() const;
    bool Throw();  // returns false if no throw is possible

    int GetCost() const { return isPaid ? cost : GetDiceStake(data).value_or(0); }
    int GetPrize() const { return GetCost() * 3; }
    bool IsPaid() const { return isPaid; }
    int CountKept() const;  // the number of kept dice, including those that are being selected
    int Total() const;      // the total of all dice
    Result GetResult() const;
    bool IsOver() const { return GetResult() != Result::None; }

    Campaign::DiceGame Game;

private:
    Campaign::CampaignData& data;
    int cost = 0;
    bool isPaid = false;
};

}  // namespace Gushmere::Client
