#include "client/town/cards/MainStreetTenant.hpp"

#include <algorithm>
#include <cmath>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MainStreetTenant);

namespace {

constexpr Color Debt{0.5f, 0, 0, 1}, Credit{0.28f, 0.14f, 0.07f, 1};

}  // namespace

const Campaign::TenantData& MainStreetTenant::GetTenant() const {
    return CampaignManager::Instance()->CampaignData()->Tenants.at(static_cast<size_t>(tenant));
}

void MainStreetTenant::Setup(int index) {
    tenant = index;
    displayedMoney = lastDisplayedMoney = targetMoney = static_cast<float>(GetTenant().Money());
    nameText->Text = Localization::GetString("guy_name_short_" + GetTenant().Name);
    const TenantMap* look = TenantMapping::Get().Find(GetTenant().Name);
    if (!look) return;
    frameImage->Picture = look->portraitSprite;
    backGround->Tint = look->tenantColor;
}

void MainStreetTenant::Update() {
    if (!CampaignManager::Instance()->CampaignInitialized()) return;
    const auto& tenants = CampaignManager::Instance()->CampaignData()->Tenants;
    const float target = static_cast<float>(GetTenant().Money() - taken);
    const double now = GetClock().Time;
    if (target != targetMoney) {
        targetMoney = target;
        lastDisplayedMoney = displayedMoney;
        lastMoneyChange = now;
    }
    const float past = static_cast<float>(now - lastMoneyChange) / MONEY_LERP_DURATION;
    const float share = std::clamp(std::pow(std::max(past, 0.f), MONEY_LERP_POW), 0.f, 1.f);
    displayedMoney = lastDisplayedMoney + (targetMoney - lastDisplayedMoney) * share;
    money->Text = FormatCurrencyDisplayStringSymbol(displayedMoney);
    money->Tint = displayedMoney < 0 ? Debt : Credit;
    stocks->Text = std::to_string(GetTenant().Stocks) + "%";
    stockRoot->SetActive(std::ranges::any_of(tenants, [](const auto& one) { return one.Stocks > 0; }));
    GetNode().SetOpacity(GetTenant().Away ? 0.5f : 1.f);
}

}  // namespace Gushmere::Client
