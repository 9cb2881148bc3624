#include "client/screens/stocks/DLCStockExchange.hpp"

#include <algorithm>
#include <array>
#include <utility>

#include "client/campaign/TenantNames.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;
using namespace Campaign::StockAuctionVantrel;

ENGINE_COMPONENT(DLCStockExchange);

constexpr float ZoomSeconds = 0.5f, StrikeSeconds = 0.5f, LargeText = 1.1f;
constexpr int MostPapers = 8;
// The mayor's animations, one for each stage of his patience.
constexpr std::array<const char*, 3> MayorClips = {"wait", "once", "twice"};

static std::string Dots(int count) {
    return count < 1 ? "" : Localization::GetString("stockexchange_dlc_dots_" + std::to_string(count));
}

// Returns the time in a round at which the mayor counts for the second time, as in "going twice".
static float GetSecondCall(const StockAuctionVantrelConfig& config) {
    return config.RoundDelay / 2 + config.RoundDelay / 6;
}

// ---- The mayor's patience

DLCStockExchange::Patience DLCStockExchange::GetPatience(const StockAuctionVantrelConfig& config, float roundTime) {
    const float time = roundTime - config.BetweenRoundsDelay;
    return time <= 0 ? Patience::Waits : time <= GetSecondCall(config) ? Patience::GoingOnce : Patience::GoingTwice;
}

std::string DLCStockExchange::GetTimerText(const StockAuctionVantrelConfig& config, float roundTime) {
    const Patience patience = GetPatience(config, roundTime);
    if (patience == Patience::Waits) return {};
    const float time = roundTime - config.BetweenRoundsDelay, second = GetSecondCall(config);
    const int once = static_cast<int>(time / (config.RoundDelay / 2) * TIMER_ONE_DOTS);
    std::string text = Localization::GetString("stockexchange_dlc_timer_1") + Dots(std::min(TIMER_ONE_DOTS, once));
    if (patience == Patience::GoingOnce) return text;
    const int twice = static_cast<int>((time - second) / (config.RoundDelay - second) * TIMER_TWO_DOTS);
    return text + "\n" + Localization::GetString("stockexchange_dlc_timer_2") + Dots(std::min(TIMER_TWO_DOTS, twice));
}

// ---- Setting up the room

void DLCStockExchange::Created() {
    Listen(navButton->Clicked, &DLCStockExchange::NavButtonPressed);
    Listen(navButton->Entered, [this] { navButtonText->GetNode().SetScale(LargeText); });
    Listen(navButton->Left, [this] { navButtonText->GetNode().SetScale(1.f); });
    Listen(raiseButton->Clicked, &DLCStockExchange::IncrementBid);
    Listen(lowerButton->Clicked, &DLCStockExchange::DecrementBid);
    Listen(confirmButton->Clicked, &DLCStockExchange::ConfirmBid);
    Listen(exitButton->Clicked, [this] { Close(); });
    auction = std::make_unique<StockAuctionVantrel>(
        Data(), StockAuctionVantrelConfig::Classic(), Campaign::StockAuctionAIConfig::Classic(),
        StockAuctionVantrelAIConfig::Classic(), Data().GetStocks(), GetSeed());
    Listen(auction->BidMade,
           [this](auto&, const StockAuctionVantrelEventArgs& bid) { OnBidMade(bid.Bidder, bid.Bid); });
    Listen(auction->AuctionFinished,
           [this](auto&, const StockAuctionVantrelEventArgs& end) { EndAuction(end.Bidder, end.Bid); });
    AddTenants();
    const std::string shares = std::to_string(auction->Stocks);
    navButtonText->Text = Localization::GetString("stockexchange_dlc_start");
    leftText->Text = Localization::GetString("stockexchange_dlc_mayor_welcome");
    rightText->Text = Localization::GetString("stockexchange_dlc_intro", {"shares", shares});
    shareText->Text = Localization::GetString("share");
    shareValueText->Text = shares;
    ShowStartingBid();
    for (Node* panel : {&*leftTextObject, &*rightTextObject, &*bidTextObject}) {
        panel->SetScale(0.f);
        panels.push_back({panel});
    }
    bidButtons->SetActive(false);
    BeginSale();
}

void DLCStockExchange::AddTenants() {
    for (size_t i = 0; i < Data().Tenants.size(); ++i) {
        const Campaign::TenantData& tenant = Data().Tenants[i];
        auto& figure = tenantSpots.at(i)->AddTemplate<DLCStockTenant>(tenantPrefab);
        figure.Setup(tenant, &tenant == &Player());
        figure.GetNode().SetActive(!tenant.Away);
        tenants.emplace_back(figure);
    }
}

void DLCStockExchange::Start() {
    if (Node* hand = mayor->GetNode().Require<Figure>().GetPart("arm")) hand->AddTemplate(gavelPrefab);
    intro = StartRoutine(Introduce());
}

Routine DLCStockExchange::Introduce() {
    for (Node* panel : {&*leftTextObject, &*rightTextObject, &*bidTextObject}) {
        co_await Seconds{ZoomSeconds};
        Zoom(*panel, true);
    }
}

void DLCStockExchange::ShowStartingBid() {
    startingBid = auction->StartingBid();
    const std::string price = FormatPrice(startingBid);
    bidText->Text = Localization::GetString("stockexchange_dlc_startbid", {"startbid", price});
    Prepare(startingBid);
}

void DLCStockExchange::StartAuction() {
    intro.Stop();
    exitButton->GetNode().SetActive(false);
    navButton->GetNode().SetActive(false);
    bidButtons->SetActive(true);
    ButtonTipBox::HideTipsOver(bidCounterDisplay->GetNode());
    auction->StartAuction();
    Prepare(startingBid);
    if (!blink.IsRunning()) blink = StartRoutine(Blink());
    Zoom(*rightTextObject, true);
    Zoom(*bidTextObject, false);
    Zoom(*leftTextObject, false);
}

// ---- Updates in each frame

void DLCStockExchange::Update() {
    for (Panel& panel : panels) {
        if (panel.Scale == panel.Target) continue;
        const float step = GetClock().Delta / ZoomSeconds;
        panel.Scale += std::clamp(panel.Target - panel.Scale, -step, step);
        panel.Node->SetScale(panel.Scale);
    }
    if (!auction || !auction->Started() || auction->Finished() || GetScene().IsPaused()) return;
    auction->Update(GetClock().Delta);
    if (auction->Finished()) return;
    UpdateTimer();
    UpdateButtons();
}

void DLCStockExchange::UpdateTimer() {
    const float time = auction->CurrentRoundTime();
    const Patience patience = GetPatience(auction->Config, time);
    mayor->Play(MayorClips.at(static_cast<size_t>(patience)));
    if (std::exchange(counted, patience) != patience && patience != Patience::Waits) LetMayorSpeak();
    if (patience == Patience::Waits) return;
    leftText->Text = GetTimerText(auction->Config, time);
    Zoom(*leftTextObject, true);
}

void DLCStockExchange::Zoom(Node& panel, bool zoomIn) {
    std::ranges::find(panels, &panel, [](const Panel& one) { return &*one.Node; })->Target = zoomIn ? 1.f : 0.f;
}

Routine DLCStockExchange::Blink() {
    bearEyes->SetActive(false);
    co_await Seconds{1};
    bearEyes->SetActive(true);
}

// ---- The player's bids

void DLCStockExchange::NavButtonPressed() {
    if (!auction->Started()) return StartAuction();
    if (auction->Finished()) Close();
}

void DLCStockExchange::Prepare(int bid) {
    currentPlayerBid = bid;
    bidCounterDisplay->DisplayValue(static_cast<float>(bid), false);
}

void DLCStockExchange::IncrementBid() {
    const int next =
        currentPlayerBid + StockAuctionVantrelHelper::GetCurrentBidIncrement(auction->Config, currentPlayerBid);
    if (Data().ActivePlayerSpendableMoney() >= next) Prepare(next);
}

void DLCStockExchange::DecrementBid() {
    Prepare(std::max(auction->GetCorrectBid(currentPlayerBid - 1), auction->LowestOffer()));
}

void DLCStockExchange::UpdateButtons() {
    const int step = StockAuctionVantrelHelper::GetCurrentBidIncrement(auction->Config, currentPlayerBid);
    const int money = Data().ActivePlayerSpendableMoney();
    const bool isHighest = auction->CurrentHighestBidder() == &auction->ActivePlayer();
    const bool canBid = currentPlayerBid > auction->CurrentHighestBid() && money >= currentPlayerBid;
    ButtonTip::Refuse(*raiseButton, money >= currentPlayerBid + step ? nullptr : "refusal_money");
    ButtonTip::Refuse(*lowerButton, currentPlayerBid > auction->LowestOffer() ? nullptr : "refusal_lowest_bid");
    ButtonTip::Refuse(*confirmButton, isHighest ? "refusal_highest_bid" : canBid ? nullptr : "refusal_money");
    if (Player().Away) confirmButton->Interactable = false;
}

void DLCStockExchange::LetMayorSpeak() { Speak(*this, voice, GetApp().Audio.GetSound("voices/mayor")); }

// ---- Reactions to bids

DLCStockTenant& DLCStockExchange::GetFigureOf(const Campaign::TenantData& tenant) {
    return **std::ranges::find(tenants, &tenant, [](const auto& figure) { return figure->GetTenant(); });
}

void DLCStockExchange::OnBidMade(const AuctionPlayer& bidder, int bid) {
    const int next = bid + StockAuctionVantrelHelper::GetCurrentBidIncrement(auction->Config, bid);
    if (currentPlayerBid < next && next < Data().ActivePlayerSpendableMoney()) {
        Prepare(next);
        ++confirmButton->Turn;  // makes the button ignore clicks that were meant for the previous amount
    }
    const std::string price = FormatPrice(bid);
    const std::string& name = bidder.Tenant->Name;
    for (const auto& figure : tenants) figure->HideMessage();
    DLCStockTenant& figure = GetFigureOf(*bidder.Tenant);
    figure.SetBid(bid);
    const std::string own = "stockexchange_dlc_" + name + "_bid";
    const bool hasOwn = Localization::KeyExists(own);
    figure.ShowMessage(Localization::GetString(hasOwn ? own : "stockexchange_dlc_guy_bid", {"amount", price}));
    blink = StartRoutine(Blink());
    mayor->Play("talk");
    LetMayorSpeak();
    rightText->Text = previousHighestBidder.empty()
                          ? Localization::GetString("stockexchange_dlc_mayor_begin",
                                                    {"winner", GetTenantName(name), "startbid", price})
                          : Localization::GetString("stockexchange_dlc_mayor_onbid",
                                                    {"winner", GetTenantName(name), "loser",
                                                     GetTenantName(previousHighestBidder), "bid", price});
    Zoom(*leftTextObject, false);
    Zoom(*bidTextObject, false);
    previousHighestBidder = name;
}

// ---- The end

std::string DLCStockExchange::GetEndLine(const std::string& tenant, bool hasWon) const {
    const std::string suffix = hasWon ? "_winauction" : "_loseauction", own = "stockexchange_dlc_" + tenant + suffix;
    if (Localization::KeyExists(own)) return Localization::GetString(own);
    return Localization::GetString("stockexchange_dlc_guy" + std::to_string(GetScene().Random.Range(1, 5)) + suffix);
}

void DLCStockExchange::EndAuction(const AuctionPlayer& winner, int price) {
    RecordSale();
    PlaySound(*this, "auction/closed");
    PlaySound(*this, "auction/finished", {.Delay = StrikeSeconds});
    mayor->Play("strike");
    mayor->Play("talk");
    leftText->Text = Localization::GetString("stockexchange_dlc_timer_1") + Dots(TIMER_ONE_DOTS) + "\n" +
                     Localization::GetString("stockexchange_dlc_timer_2") + Dots(TIMER_TWO_DOTS) + "\n" +
                     Localization::GetString("stockexchange_dlc_sold");
    Zoom(*leftTextObject, true);
    for (const auto& figure : tenants) {
        if (!figure->GetNode().IsActive()) continue;
        const bool hasWon = figure->GetTenant() == winner.Tenant;
        figure->ShowMessage(GetEndLine(figure->GetTenant()->Name, hasWon));
        if (hasWon) StartRoutine(HandOver(figure));
    }
    rightText->Text = Localization::GetString("stockexchange_dlc_mayor_end",
                                              {"winner", GetTenantName(winner.Tenant->Name), "shares",
                                               std::to_string(auction->Stocks), "price", FormatPrice(price)});
    navButtonText->Text = Localization::GetString("stockexchange_dlc_end");
    bidButtons->SetActive(false);
    StartRoutine(ShowExit({exitButton->GetNode(), navButton->GetNode()}));
}

// Animates the share certificates.
Routine DLCStockExchange::HandOver(Handle<DLCStockTenant> winner) {
    co_await Seconds{StrikeSeconds};
    papers->Throw(mayor->GetNode(), *winner->bezierStart, std::clamp(auction->Stocks, 1, MostPapers));
    co_await Until{[&] { return !papers->AreFlying(); }};
    winner->UpdateMoney();
    winner->GetNode().AddTemplate(winnerPrefab).SetIndex(0);
    AnimateWinner(*winner->GetTenant());
}

// Closes the screen, except while the auction is running.
void DLCStockExchange::Leave() {
    if (!auction->Started() || auction->Finished()) Close();
}

}  // namespace Gushmere::Client
