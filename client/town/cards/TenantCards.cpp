#include "client/town/cards/TenantCards.hpp"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/town/StreetThings.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(TenantCards);

void TenantCards::Start() {
    const auto* data = CampaignManager::Instance()->CampaignData();
    if (!data) return;
    for (size_t i = 0; i < data->Tenants.size(); ++i) {
        auto& added = GetNode().AddTemplate(card, std::to_string(i)).Require<MainStreetTenant>();
        added.Setup(static_cast<int>(i));
        Listen(added.scroll->InventionPointed, [this](auto&, const std::string& name) {
            cursorText->Text = name;
            cursorText->GetNode().SetActive(!name.empty());
        });
        cards.emplace_back(added);
    }
    Listen(TownEvents::Of(GetScene()).Changed, &TenantCards::Refresh);
    Refresh();
}

void TenantCards::SetTakenMoney(int money) { cards.front()->SetTakenMoney(money); }

void TenantCards::HideAll() {
    for (int i = 0; i < GetCount(); ++i) Hide(i);
}

void TenantCards::HideAllButPlayer() {
    for (size_t i = 1; i < cards.size(); ++i) Hide(static_cast<int>(i));
}

void TenantCards::CloseScrolls() {
    for (const auto& one : cards) one->scroll->Slide(false);
}

bool TenantCards::IsReading() const {
    return std::ranges::any_of(cards, [](const auto& one) {
        return one->IsActive() && one->scroll->IsOpen() && !one->scroll->IsAnnouncement;
    });
}

// ---- Rivals' purchases

void TenantCards::Update() {
    if (!GetApp().Input.GetTouches().empty()) pressedAt = GetClock().RealTime;
}

void TenantCards::Refresh() {
    TakePurchases();
    for (size_t i = 0; i < cards.size(); ++i) {
        const auto isHis = [&](const Purchase& one) { return one.Tenant == static_cast<int>(i); };
        if (std::ranges::none_of(tenantUIUpdateQueue, isHis)) cards[i]->ShowInventions();
    }
    if (!tenantUIUpdateQueue.empty() && !revealing.IsRunning()) revealing = StartRoutine(RevealPurchases());
}

void TenantCards::TakePurchases() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    const Campaign::CampaignData& data = *campaigns.CampaignData();
    for (const auto& event : std::exchange(campaigns.CachedRivalBoughtUpgradeEvents, {})) {
        const int tenant = data.IndexOf(event.Tenant);
        // If the scroll is open, it already shows the purchase, so no animation is needed.
        if (event.Occasion != data.Occasion || GetCard(tenant).scroll->IsOpen()) continue;
        Purchase& purchase = tenantUIUpdateQueue.emplace_back(tenant);
        for (const Campaign::CampaignUpgrade* one : event.BoughtUpgrades) purchase.Inventions.push_back(one->Name);
    }
}

Routine TenantCards::RevealPurchases() {
    constexpr double Pause = 1.5;  // seconds without a press before a purchase is shown
    while (!tenantUIUpdateQueue.empty()) {
        co_await NextFrame{};  // lets characters who want to speak begin first
        co_await Until{[this] { return IsCalm() && GetClock().RealTime - pressedAt > Pause; }};
        Routine next = RevealPurchase(tenantUIUpdateQueue.front());
        co_await next;
        tenantUIUpdateQueue.pop_front();
    }
}

// Opens the scroll, adds the upgrade and reduces the money by its price. Ends early if the player presses
// anything.
Routine TenantCards::RevealPurchase(Purchase purchase) {
    MainStreetTenant& buyer = GetCard(purchase.Tenant);
    InventionScroll& scroll = *buyer.scroll;
    if (!scroll.IsOpen() && scroll.IsActive()) {
        const double openedAt = GetClock().RealTime;
        const auto isWatched = [&] { return scroll.IsActive() && scroll.IsOpen() && IsCalm() && pressedAt < openedAt; };
        scroll.IsAnnouncement = true;
        scroll.Slide(true);
        co_await Until{[&] { return !scroll.IsMoving() || !isWatched(); }};
        for (const std::string& invention : purchase.Inventions) {
            if (!isWatched()) break;
            scroll.Reveal(invention);
            PlaySound(*this, "town/buy", {.Pitch = GetScene().Random.Range(0.8f, 1.5f)});
            co_await Seconds{0.45f};
        }
        const double until = GetClock().Time + 1;
        co_await Until{[&] { return GetClock().Time > until || !isWatched(); }};
    }
    buyer.ShowInventions();
    scroll.Slide(false);
    co_await Until{[&] { return !scroll.IsMoving() || !scroll.IsActive(); }};
    scroll.IsAnnouncement = false;
}

// ---- Flying objects

void TenantCards::ShowMoney(int change, Node& place) {
    if (change > 0) cards.front()->AddFlyingMoney(change);
    if (change != 0) StartRoutine(FlyCoins(change, Handle<Node>(place)));
}

Routine TenantCards::FlyCoins(int change, Handle<Node> place) {
    constexpr int Least = 3, Most = 9, Worth = 800;
    constexpr float Gap = 0.08f;
    const int count = std::clamp(std::abs(change) / Worth, Least, Most);
    const Handle<MainStreetTenant> purse = cards.front();
    const Handle<Node> amount = purse->money->GetNode();
    const bool isGain = change > 0;
    for (int left = count; left > 0 && place; --left) {
        const int share = change / left;
        change -= share;
        StartCoin& flying = air->AddTemplate<StartCoin>(coin);
        flying.GetNode().SetWorldPosition((isGain ? place : amount)->GetWorldPosition());
        flying.target = isGain ? amount : place;
        flying.arc = GetScene().Random.Range(40.f, 160.f);
        if (isGain) flying.Arrived = [purse, share] { purse->Receive(share); };
        PlaySound(*this, isGain ? "money/in" : "money/coin", {.Volume = 0.6f});
        co_await Seconds{Gap};
    }
    if (isGain && !place) purse->Receive(change);
}

void TenantCards::ShowPurchase(const Sprite* picture, Node& place) {
    if (!picture) return;
    StartCoin& flying = air->AddTemplate<StartCoin>(coin);
    Node& node = flying.GetNode();
    node.Require<Image>().Picture = picture;
    node.SetWorldPosition(place.GetWorldPosition());
    flying.rotationSpeed = 0;
    flying.duration = 0.7f;
    flying.arc = 90;
    flying.target = cards.front()->frameImage->GetNode();
    flying.Arrived = [purse = cards.front()] { purse->Receive(0); };
}

}  // namespace Gushmere::Client
