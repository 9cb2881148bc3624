#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/TenantMapping.hpp"
#include "client/screens/stocks/BidPile.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

struct StockBid {
    std::string DisplayName;
    const TenantMap* Look = nullptr;
    int Bid = 0;  // below 1: none
    bool IsWinner = false;
    int SecondPlaceBid = -1;  // only the winner's pile needs it
    int Stocks = 0;           // that are sold
};

// What somebody bids for stocks: a pile of money that grows bit by bit, and a winner's marks.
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
                     (float, incrementDelay, 0.2f),  // seconds between two pieces, and what is added by chance
                     (float, incrementDelayVariation, 0.1f), (float, incrementDelayValueFactor, 0.02f),
                     (float, extraDelayChance, 0.01f), (float, extraDelayDuration, 0.5f),
                     (int, extraDelayMargin, 3000),  // no such pause when less is to come
                     (float, xPosRandomness, 5), (float, billRotationRandomness, 10))

    void Setup(const StockBid& shown);
    void Open() { envelope->Play("open"); }
    bool AnimationFinished() const { return displayedBid >= bid.Bid; }
    bool HasPassedMargin() const { return pile.GetRemaining() < extraDelayMargin; }
    void Advance(float seconds, float speed, bool othersAreFar);
    void ShowResult();  // all piles are complete

private:
    void AddItem(float speed, bool othersAreFar);
    void Drop(Engine::Node& piece, Engine::Vec2 place);
    void Fall(float seconds);
    void Count(float seconds);
    StockBid bid;
    BidPile pile{0, false, -1};
    float wait = 0, height = 0, slide = 0;  // slide: of the counter, when the pile is full
    int displayedBid = 0;
    Engine::Handle<Engine::Node> falling;  // the latest piece, until it lies
    Engine::Vec2 place;
    float above = 0;
};

// All bids for the same stocks, side by side: their letters are opened at once, their piles grow together, and when the
// last is complete, the winner's is marked.
class StockBids : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, tenantStocksPrefab, "screens/stocks/bid"), (float, skipRecapMultiplier, 0.1f))

    Base::Event<StockBids, int> Finished;

    TenantStockBidUI& Add(const StockBid& bid);
    void Clear();
    void Skip() { isSkipped = true; }  // what is left goes ten times as fast
    bool IsHeld = false;               // something else is shown first

    void Update() override;

private:
    std::vector<Engine::Handle<TenantStockBidUI>> rows;
    bool isSkipped = false, isDone = false, isOpened = false;
    float opening = 0;  // seconds that the envelopes still take
};

}  // namespace Gushmere::Client
