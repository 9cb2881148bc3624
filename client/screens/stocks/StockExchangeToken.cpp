#include "client/screens/stocks/StockExchangeToken.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "client/foundation/content/TenantMapping.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(StockExchangeToken);

namespace {

constexpr float GrowSeconds = 0.45f, Overshoot = 0.35f;

}  // namespace

void StockExchangeToken::Setup(const Campaign::TenantData& tenant) {
    money = tenant.Money();
    if (const TenantMap* look = TenantMapping::Get().Find(tenant.Name)) iconImage->Picture = look->tokenSprite;
}

void StockExchangeToken::Place(Engine::Vec2 position, float angle) {
    GetNode().SetPosition(position);
    tip->SetAngle(angle - 90);
}

bool StockExchangeToken::Enlarge() { return !std::exchange(isEnlarged, true); }

void StockExchangeToken::Update() {
    if (!isEnlarged || grown >= 1) return;
    grown = std::min(1.f, grown + GetClock().Delta / GrowSeconds);
    const float bounce = std::sin(grown * std::numbers::pi_v<float>) * Overshoot;
    face->SetScale(1 + (enlargementFactor - 1) * grown + bounce);
}

}  // namespace Gushmere::Client
