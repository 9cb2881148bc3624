#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"

#include <utility>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CampaignOverviewMenu);

Seats GetSeats() {
    const auto& year = MultiplayerCampaign::Instance()->LastOccasionData;
    return year ? SortSeats(year->PlayerInfo) : Seats{};
}

const Recaps& GetRecaps() {
    static const Recaps none;
    const auto& save = CampaignManager::Instance()->CampaignSave;
    return save && save->MultiplayerData ? save->MultiplayerData->OccasionRecaps : none;
}

void CampaignOverviewMenu::Created() {
    Listen(closeButton->Clicked, &CampaignOverviewMenu::Leave);
    const auto toggles = tabs->GetAllBelow<Toggle>();
    for (size_t i = 0; i < toggles.size(); ++i) {
        Listen(toggles[i]->Changed, [this, i](auto&, bool isOn) {
            if (isOn) SetActiveTab(i);
        });
    }
    Listen(MultiplayerCampaign::Instance()->NamesCame, [this] { SetTenantsFromMultiplayerData(); });
    const auto& year = MultiplayerCampaign::Instance()->LastOccasionData;
    AnalyticsFactory::Instance()->CustomEvent("open_history", "occasion",
                                              std::to_string(year ? year->PlayerOccasion : 0));
}

void CampaignOverviewMenu::Start() {
    SetTenantsFromMultiplayerData();
    SetActiveTab(0);
}

void CampaignOverviewMenu::SetActiveTab(size_t index) {
    const std::array pages{&*landOverview, &*profitsOverview, &*stocksOverview, &*upgradesOverview};
    if (index >= pages.size()) {
        return Base::Log("CampaignOverviewMenu").Warn("Trying to set active tab index out of bounds.");
    }
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->GetNode().SetActive(i == index);
    if (!std::exchange(isFilled[index], true)) pages[index]->InitFromActiveMultiplayerGame();
}

void CampaignOverviewMenu::SetTenantsFromMultiplayerData() {
    const Seats seats = GetSeats();
    const auto colors = GetLineColors(seats);
    for (size_t i = 0; i < seats.size(); ++i) {
        Node& row =
            i < sidebarTenants->ChildCount() ? sidebarTenants->GetChild(i) : sidebarTenants->AddTemplate(tenant);
        row.Find("seat")->Require<CampaignOverviewTenant>().Setup(seats[i]);
        row.Find<Label>("nameText")->Tint = colors[i];
    }
}

}  // namespace Gushmere::Client
