#include "client/screens/stocks/BidPile.hpp"

#include <cmath>

namespace Gushmere::Client {

int GetValue(MoneyItem item) { return item == MoneyItem::Stack ? 10000 : item == MoneyItem::Bill ? 1000 : 100; }

BidPile::BidPile(int bid, bool isWinner, int secondPlaceBid)
    : bid(bid), secondPlaceBid(secondPlaceBid), isWinner(isWinner) {}

MoneyItem BidPile::GetNext() const {
    const double passed = std::ceil(secondPlaceBid / 10000.0) * 10000;
    const bool isPassing = secondPlaceBid > 0 && isWinner && money < passed && money > secondPlaceBid - 10000;
    if (isPassing) return MoneyItem::Bill;
    return GetRemaining() >= 10000 ? MoneyItem::Stack : GetRemaining() >= 1000 ? MoneyItem::Bill : MoneyItem::Coin;
}

void BidPile::Add(MoneyItem item) {
    if (IsFull()) return;
    money += GetValue(item);
    if (item == MoneyItem::Stack) ++stacks;
}

}  // namespace Gushmere::Client
