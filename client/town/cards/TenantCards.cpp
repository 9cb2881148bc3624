#include "client/town/cards/TenantCards.hpp"

#include "client/campaign/CampaignManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(TenantCards);

void TenantCards::Start() {
    const auto* data = CampaignManager::Instance()->CampaignData();
    if (!data) return;
    for (size_t i = 0; i < data->Tenants.size(); ++i) {
        auto& card = GetNode().AddTemplate<MainStreetTenant>(i == 0 ? playerCard : rivalCard);
        card.Setup(static_cast<int>(i));
        cards.emplace_back(card);
    }
}

void TenantCards::TakeAlong(int money) { cards.front()->TakeAlong(money); }

void TenantCards::Hide(int tenant) { cards.at(static_cast<size_t>(tenant))->GetNode().SetActive(false); }

void TenantCards::HideAllButPlayer() {
    for (size_t i = 1; i < cards.size(); ++i) Hide(static_cast<int>(i));
}

}  // namespace Gushmere::Client
