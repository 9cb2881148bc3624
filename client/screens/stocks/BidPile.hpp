#pragma once

namespace Gushmere::Client {

enum class MoneyItem { Stack, Bill, Coin };
int GetValue(MoneyItem item);  // returns 10,000, 1,000 or 100

// Divides a sum of money into the largest possible pieces, which are added to a pile one by one. The pile has a maximum
// height.
class BidPile {
public:
    static constexpr int MaxMoneyStacks = 15;

    // Creates a pile for a bid. As soon as the winner's pile reaches the second highest bid, it grows in smaller steps.
    // Pass -1 if there is no second bid.
    BidPile(int bid, bool isWinner, int secondPlaceBid);

    // Returns the value of the pile of money. It exceeds the bid if the bid isn't a multiple of the smallest coin or
    // banknote.
    int GetMoney() const { return money; }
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
