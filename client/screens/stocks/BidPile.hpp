#pragma once

namespace Gushmere::Client {

enum class MoneyItem { Stack, Bill, Coin };
int GetValue(MoneyItem item);  // 10,000, 1,000, 100

// A sum of money that grows piece by piece, as large ones as fit. A pile too high for its place stops growing.
class BidPile {
public:
    static constexpr int MaxMoneyStacks = 15;

    // A winner's pile slows down to single bills while it passes the runner-up's; -1 is none.
    BidPile(int bid, bool isWinner, int secondPlaceBid);

    int GetBid() const { return bid; }
    int GetMoney() const { return money; }  // on the pile; more than the bid if that isn't in whole coins
    int GetRemaining() const { return bid - money; }
    bool IsFull() const { return stacks > MaxMoneyStacks; }
    bool IsComplete() const { return money >= bid; }
    MoneyItem GetNext() const;
    void Add(MoneyItem item);

private:
    int bid, secondPlaceBid, money = 0, stacks = 0;
    bool isWinner;
};

}  // namespace Gushmere::Client
