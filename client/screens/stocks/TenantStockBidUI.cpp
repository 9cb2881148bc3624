#include "client/screens/stocks/TenantStockBidUI.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/app/GameKind.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StockBids);
ENGINE_COMPONENT(TenantStockBidUI);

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

constexpr float DropHeight = 90, DropSpeed = 900;
constexpr float OpenSeconds = 0.9f;

void TenantStockBidUI::Setup(const StockBid& shown) {
    bid = shown;
    pile = BidPile(bid.Bid, bid.IsWinner, bid.SecondPlaceBid);
    displayedBid = std::min(0, bid.Bid);  // a missing bid can be negative, and is then complete at once
    tenantName->Text = bid.DisplayName;
    tenantBid->Text = FormatPrice(std::max(0, displayedBid));
    winnerStockAmount->Text = Localization::GetString("ranking_stocks", {"share", std::to_string(bid.Stocks)});
    for (auto* mark : {&*winnerOutline, &*winnerBanner, &*winnerStamp}) mark->SetActive(false);
    if (!bid.Look) return;
    tenantPortrait->Picture = bid.Look->portraitSprite;
    tenantBackground->Tint = bid.Look->tenantColor;
}

void TenantStockBidUI::Advance(float seconds, float speed, bool areOthersFarBehind) {
    wait -= seconds;
    Fall(seconds);
    if (!pile.IsComplete() && wait <= 0) AddItem(speed, areOthersFarBehind);
    Count(seconds);
}

void TenantStockBidUI::AddItem(float speed, bool areOthersFarBehind) {
    Engine::Random& random = GetScene().Random;
    const MoneyItem item = pile.GetNext();
    wait = incrementDelay + random.Range(0.f, incrementDelayVariation);
    if (areOthersFarBehind && pile.GetRemaining() > extraDelayMargin && random.Chance(extraDelayChance)) {
        wait += extraDelayDuration;
    }
    if (item != MoneyItem::Coin) wait += incrementDelayValueFactor * (item == MoneyItem::Stack ? 2.f : 1.f);
    wait *= speed;
    constexpr float Volume = 0.35f;  // the money of all bidders falls at the same time
    const char* sound = item == MoneyItem::Coin ? "money/coin" : item == MoneyItem::Bill ? "money/bill" : "money/stack";
    PlaySound(*this, sound, {.Volume = Volume});
    if (pile.IsFull()) return;
    pile.Add(item);
    Node& piece = pileRoot->AddTemplate(item == MoneyItem::Coin   ? moneyCoinPrefab
                                        : item == MoneyItem::Bill ? moneyBillPrefab
                                                                  : moneyStackPrefab);
    const float chance = random.Range(-1.f, 1.f);
    if (item == MoneyItem::Bill) piece.SetAngle(chance * billRotationRandomness);
    Drop(piece, {chance * xPosRandomness, height});
    height += item == MoneyItem::Stack ? 32.f : 5.f;
}

void TenantStockBidUI::Drop(Node& piece, Vec2 where) {
    if (falling) falling->SetPosition(place);
    falling = piece;
    place = where;
    above = DropHeight;
    Fall(0);
}

void TenantStockBidUI::Fall(float seconds) {
    if (!falling) return;
    above = std::max(0.f, above - seconds * DropSpeed);
    falling->SetPosition(place + Vec2{0, above});
    if (above == 0) falling = nullptr;
}

void TenantStockBidUI::Count(float seconds) {
    if (pile.IsFull()) {
        slide = std::min(1.f, slide + seconds / stackLimitReachedLerpTime);
        displayedBid = pile.GetMoney() + static_cast<int>(std::lround(static_cast<float>(pile.GetRemaining()) * slide));
    } else {
        displayedBid = std::min(pile.GetMoney(), bid.Bid);
    }
    tenantBid->Text = FormatPrice(std::max(0, displayedBid));
}

void TenantStockBidUI::ShowResult() {
    if (falling) falling->SetPosition(place);
    if (!bid.IsWinner) return;
    for (auto* mark : {&*winnerOutline, &*winnerBanner, &*winnerStamp}) mark->SetActive(true);
    if (winnerFrame && !GameKind::Now().IsOnlineCampaign()) frame->Picture = winnerFrame;
}

// ---- All bids

TenantStockBidUI& StockBids::Add(const StockBid& bid) {
    auto& row = GetNode().AddTemplate<TenantStockBidUI>(tenantStocksPrefab);
    row.Setup(bid);
    rows.emplace_back(row);
    return row;
}

void StockBids::Update() {
    if (isDone || IsHeld || rows.empty()) return;
    if (!std::exchange(isOpened, true)) {
        for (const auto& row : rows) row->Open();
        PlaySound(*this, "interface/page");
        opening = OpenSeconds;
    }
    opening -= GetClock().Delta;
    if (opening > 0) return;
    const auto areFar = std::ranges::count_if(rows, [](const auto& row) { return !row->HasPassedMargin(); });
    for (const auto& row : rows) {
        const bool areOthersFarBehind = areFar > (row->HasPassedMargin() ? 0 : 1);
        row->Advance(GetClock().Delta, isSkipped ? skipRecapMultiplier : 1, areOthersFarBehind);
    }
    if (!std::ranges::all_of(rows, [](const auto& row) { return row->AnimationFinished(); })) return;
    isDone = true;
    for (const auto& row : rows) row->ShowResult();
    Finished.Raise(*this, 0);
}

}  // namespace Gushmere::Client
