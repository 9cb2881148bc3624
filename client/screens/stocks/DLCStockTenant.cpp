#include "client/screens/stocks/DLCStockTenant.hpp"

#include <algorithm>
#include <cmath>

#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DLCStockTenant);

int DLCStockTenant::CountStacks(int bid) {
    return bid <= 0 ? 0 : static_cast<int>(std::pow(static_cast<double>(bid) / 1000, 0.85));
}

void DLCStockTenant::Setup(const Campaign::TenantData& who, bool isPlayer) {
    tenant = &who;
    if (isPlayer && goldenFrame) topFrame->Picture = goldenFrame;
    nameText->Text = GetCardName(who.Name, isPlayer);
    UpdateMoney();
    speechBubble->GetNode().SetScale(0.f);
    const TenantMap* look = TenantMapping::Get().Find(who.Name);
    if (!look) return;
    frameImage->Picture = look->portraitSprite;
    backGround->Tint = look->tenantColor;
    speechBubble->Picture = look->speechBubble;
}

void DLCStockTenant::UpdateMoney() {
    moneyText->Text = FormatMoney(tenant->Money());
    shareText->Text = std::to_string(tenant->Stocks) + "% " + Localization::GetString("share");
}

// ---- Messages

void DLCStockTenant::ShowMessage(const std::string& text) {
    speechText->Text = text;
    speaks = true;
}

void DLCStockTenant::Update() {
    const float target = speaks ? 1.f : 0.f;
    if (spoken == target) return;
    const float step = GetClock().Delta / TEXTZOOMDURATION;
    spoken = speaks ? std::min(1.f, spoken + step) : std::max(0.f, spoken - step);
    speechBubble->GetNode().SetScale(spoken);
}

// ---- Money

void DLCStockTenant::SetBid(int bid) {
    stacksToSpawn += std::max(0, CountStacks(bid) - stacksToSpawn - stacksSpawned);
    if (stacksToSpawn > 0 && !throwing.IsRunning()) throwing = StartRoutine(ThrowStacks());
}

// Throws stacks of money onto the piles. Each pile gets its usual height before the next one begins. After the last
// pile, all piles are raised further in the same order. A bid that comes when a pile is just complete continues on the
// second pile.
Routine DLCStockTenant::ThrowStacks() {
    stacksOnSpot.resize(bezierEndpoints.size());
    if (stacksSpawned > 0 && stacksSpawned % MAXSTACKSPERPILE == 0) spot = 0;
    while (stacksToSpawn > 0) {
        if (stacksSpawned > 0 && stacksSpawned % MAXSTACKSPERPILE == 0) spot = (spot + 1) % bezierEndpoints.size();
        Node& place = *bezierEndpoints[spot];
        const Vec2 end = place.GetPosition() + Vec2{0, static_cast<float>(stacksOnSpot[spot]++) * stackHeight};
        StartRoutine(Throw(flyingStackRoot->AddTemplate(moneyStackPrefab), place, end));
        PlaySound(*this, "money/throw");
        --stacksToSpawn;
        ++stacksSpawned;
        const float hurry = stacksToSpawn >= 2 ? std::pow(0.95f, static_cast<float>(stacksToSpawn)) : 1.f;
        co_await Seconds{STACKTHROWDELAY * hurry};
    }
}

Routine DLCStockTenant::Throw(Node& stack, Node& pile, Vec2 end) {
    const Vec2 start = bezierStart->GetPosition();
    const Vec2 top = bezierTop->GetPosition() + Vec2{0, std::max(0.f, end.Y - pile.GetPosition().Y)};
    for (float time = 0; time < STACKMOVEDURATION; time += GetClock().Delta) {
        const float t = time / STACKMOVEDURATION, left = 1 - t;
        stack.SetPosition(start * (left * left) + top * (2 * left * t) + end * (t * t));
        co_await NextFrame{};
    }
    stack.SetPosition(end);
    stack.Find<Particles>("dust")->Play();
    PlaySound(*this, "money/stack", {.Volume = 0.5f});
}

}  // namespace Gushmere::Client
