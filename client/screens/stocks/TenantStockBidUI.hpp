#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/TenantMapping.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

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

struct StockBid {
    std::string DisplayName{};
    const TenantMap* Look = nullptr;
    int Bid = 0;  // 0 or less if there is no bid
    bool IsWinner = false;
    int SecondPlaceBid = -1;  // the second highest bid; only needed if this bid has won
    int Stocks = 0;           // the number of shares for sale
};

// A tenant's bid for shares, as a growing pile of money, with a mark for the winner.
class TenantStockBidUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, tenantPortrait), (Engine::Child<Engine::Image>, tenantBackground),
                     (Engine::Child<Engine::Label>, tenantName), (Engine::Child<Engine::Label>, tenantBid),
                     (Engine::Child<Engine::Node>, pileRoot), (Engine::Child<Engine::ClipPlayer>, envelope),
                     (Engine::Child<Engine::Node>, winnerOutline), (Engine::Child<Engine::Node>, winnerBanner),
                     (Engine::Child<Engine::Node>, winnerStamp), (Engine::Child<Engine::Label>, winnerStockAmount),
                     (Engine::Child<Engine::Image>, frame), (const Engine::Sprite*, winnerFrame),
                     (std::string, moneyStackPrefab, "screens/stocks/money_stack"),
                     (std::string, moneyBillPrefab, "screens/stocks/money_bill"),
                     (std::string, moneyCoinPrefab, "screens/stocks/money_coin"), (float, stackLimitReachedLerpTime, 1),
                     // Seconds between two coins or banknotes; a random variation is added.
                     (float, incrementDelay, 0.2f), (float, incrementDelayVariation, 0.1f),
                     (float, incrementDelayValueFactor, 0.02f), (float, extraDelayChance, 0.01f),
                     (float, extraDelayDuration, 0.5f),
                     // The animation makes no more random pauses when less than this amount is missing from the pile.
                     (int, extraDelayMargin, 3000), (float, xPosRandomness, 5), (float, billRotationRandomness, 10))

    void Setup(const StockBid& shown);
    void Open() { envelope->Play("open"); }
    bool AnimationFinished() const { return displayedBid >= bid.Bid; }
    bool HasPassedMargin() const { return pile.GetRemaining() < extraDelayMargin; }
    void Advance(float seconds, float speed, bool areOthersFarBehind);
    void ShowResult();  // must be called when all piles are complete

private:
    void AddItem(float speed, bool areOthersFarBehind);
    void Drop(Engine::Node& piece, Engine::Vec2 place);
    void Fall(float seconds);
    void Count(float seconds);
    StockBid bid;
    BidPile pile{0, false, -1};
    // `wait`: the seconds until the next banknote or coin. `slide`: how much of the bid's rest, from 0 to 1, has been
    // added to the displayed amount since the pile reached its limit.
    float wait = 0, height = 0, slide = 0;
    int displayedBid = 0;
    Engine::Handle<Engine::Node> falling;  // the latest banknote or coin, until it has landed on the pile
    Engine::Vec2 place;
    float above = 0;
};

// All bids for the same shares, side by side. The letters are opened together, the piles grow simultaneously, and when
// the last one is complete, the winner is marked.
class StockBids : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, tenantStocksPrefab, "screens/stocks/bid"), (float, skipRecapMultiplier, 0.1f))

    Base::Event<StockBids, int> Finished;

    TenantStockBidUI& Add(const StockBid& bid);
    void Skip() { isSkipped = true; }  // shows the remaining bids ten times as fast
    bool IsHeld = false;               // pauses the display of the bids while something else is shown

    void Update() override;

private:
    std::vector<Engine::Handle<TenantStockBidUI>> rows;
    bool isSkipped = false, isDone = false, isOpened = false;
    float opening = 0;  // the remaining seconds until the envelopes are open
};

}  // namespace Gushmere::Client
