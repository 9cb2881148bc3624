#include "client/screens/map/Pawn.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Pawn);

// ---- The look

// Returns the colour with its saturation reduced by 0.1.
static Color Soften(const Color& color) {
    const auto [low, value] = std::minmax({color.R, color.G, color.B});
    if (value <= low) return color;
    return Lerp(color, {value, value, value, 1}, std::min(1.f, 0.1f * value / (value - low)));
}

void Pawn::SetImage(const Campaign::TenantData& tenant) {
    const TenantMap* look = TenantMapping::Get().Find(tenant.Name);
    if (!look) return;
    figure->SetName(look->pawnPrefab);
    base->Tint = offerRoot->Tint = look->tenantColor;
    nameRoot->Tint = Soften(look->tenantColor);
}

void Pawn::SetName(const std::string& tenant, const std::string& user) {
    tenantName->Text = user.empty() ? GetTenantName(tenant) : user;
    tenantName->Rich = user.empty();
}

void Pawn::SetOffer(double amount) {
    offerRoot->GetNode().SetActive(true);
    const bool isNamed = !tenantName->Text.empty();
    nameRoot->GetNode().SetActive(isNamed);
    offerRoot->GetNode().SetSize({offerRoot->GetNode().GetSize().X, isNamed ? namedHeight : plainHeight});
    offerText->Text = FormatMoney(amount);
}

void Pawn::HideLabels() {
    offerRoot->GetNode().SetActive(false);
    nameRoot->GetNode().SetActive(false);
}

void Pawn::SetBidMoney(int coins) {
    constexpr int Highest = 100;  // limits the number of coins, even if a server sends a higher price
    const auto count = static_cast<size_t>(std::clamp(coins, 0, Highest));
    for (; moneyImages.size() > count; moneyImages.pop_back()) moneyImages.back()->Destroy();
    while (moneyImages.size() < count) {
        Node& coin = moneyRoot->AddTemplate(moneyPrefab);
        coin.SetPosition({coin.GetPosition().X, static_cast<float>(moneyImages.size()) * YOFFSET});
        moneyImages.emplace_back(coin);
    }
}

// ---- The position

Vec2 Pawn::GetPlace(const Node& on) const {
    return GetNode().GetParent()->FromPixels(on.GetPixelPosition()) + Vec2{aside, 0};
}

Vec2 Pawn::GetHome() const { return spot ? GetPlace(*spot) - Vec2{aside, 0} : GetNode().GetPosition(); }

void Pawn::StandOn(Node& next) {
    spot = next;
    isWalking = false;
    GetNode().SetPosition(GetPlace(next));
}

void Pawn::LateUpdate() {
    aside = std::abs(wantedAside - aside) < 0.5f ? wantedAside
                                                 : Lerp(aside, wantedAside, std::min(1.f, GetClock().RealDelta * 12));
    if (!isWalking && spot) GetNode().SetPosition(GetPlace(*spot));
}

void Pawn::Move(ProvinceMap& map, Node& next, const std::string& gesture) {
    StopRoutines();
    if (isWalking) {  // the pawn is still moving, so its previous animation ends here
        --map.runningAnimations;
        map.animatingPawns = false;
    }
    StartRoutine(MoveRoutine(map, next, gesture));
}

Routine Pawn::MoveRoutine(Handle<ProvinceMap> map, Handle<Node> next, std::string gesture) {
    isWalking = true;
    spot = next;
    ++map->runningAnimations;
    co_await Until{[&] { return !map->animatingZoom; }};
    map->animatingPawns = true;
    const Vec2 from = GetNode().GetPosition();
    const float size = std::abs(figure->GetNode().GetScale().X);
    figure->GetNode().SetScale({GetPlace(*next).X < from.X ? -size : size, size});
    Play("run");
    for (float time = 0; time <= LERPDURATION; time += GetClock().Delta) {
        const float share = std::sin(time / LERPDURATION * std::numbers::pi_v<float> / 2);
        GetNode().SetPosition(Lerp(from, GetPlace(*next), share));
        co_await NextFrame{};
    }
    GetNode().SetPosition(GetPlace(*spot));
    Play("idle");
    if (!gesture.empty()) Play(gesture);
    co_await Seconds{LERPDURATION};
    isWalking = false;
    map->animatingPawns = false;
    --map->runningAnimations;
}

}  // namespace Gushmere::Client
