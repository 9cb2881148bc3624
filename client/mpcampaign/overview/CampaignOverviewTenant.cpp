#include "client/mpcampaign/overview/CampaignOverviewTenant.hpp"

#include <algorithm>
#include <cmath>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using Engine::Color;

ENGINE_COMPONENT(CampaignOverviewTenant);

static Color GetLineColor(const std::string& tenant) {
    constexpr float Brightness = 0.65f;
    const TenantMap* look = TenantMapping::Get().Find(tenant);
    if (!look) return {Brightness, Brightness, Brightness, 1};
    const Color& own = look->tenantColor;
    const auto [least, most] = std::minmax({own.R, own.G, own.B});
    if (most <= least) return {Brightness, Brightness, Brightness, 1};
    const auto strong = [least, range = most - least](float part) { return (part - least) / range * Brightness; };
    return {strong(own.R), strong(own.G), strong(own.B), 1};
}

static bool AreAlike(const Color& one, const Color& other) {
    constexpr float Difference = 0.12f;
    return std::abs(one.R - other.R) + std::abs(one.G - other.G) + std::abs(one.B - other.B) < Difference;
}

std::vector<Color> GetLineColors(const Seats& seats) {
    std::vector<Color> colors;
    for (const auto& seat : seats) {
        const Color own = GetLineColor(seat.TenantName);
        const bool isTaken = std::ranges::any_of(colors, [&](const Color& other) { return AreAlike(own, other); });
        colors.push_back(isTaken ? Lerp(own, Engine::Colors::White, 0.45f) : own);
    }
    return colors;
}

void CampaignOverviewTenant::Setup(const Multiplayer::Models::PlayerInfo& seat) {
    const SeatKind kind = GetKind(seat);
    const TenantMap* look = TenantMapping::Get().Find(seat.TenantName);
    kind == SeatKind::Person ? currentFrame->UpdateCosmetics(seat.UserID) : currentFrame->ShowTenant(seat.TenantName);
    if (look) currentFrame->background->Tint = look->tenantColor;
    cogwheel->SetActive(kind == SeatKind::Machine);
    if (!nameText) return;
    nameText->Text = MultiplayerCampaign::Instance()->GetUserName(seat);
    if (look) nameText->Tint = look->tenantColor;
}

}  // namespace Gushmere::Client
