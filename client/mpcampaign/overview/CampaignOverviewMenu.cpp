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

void CampaignOverviewMenu::InitFromActiveMultiplayerGame() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    const auto& year = MultiplayerCampaign::Instance()->LastOccasionData;
    if (!campaigns.CampaignInitialized() || !year) return;
    Ledger.Definition = campaigns.CampaignData()->Campaign;
    Ledger.Players = SortSeats(year->PlayerInfo);
    Ledger.Estates = year->AuctionedEstates;
    const auto& kept = campaigns.CampaignSave->MultiplayerData;
    if (kept) Ledger.Years = kept->OccasionRecaps;
}

void CampaignOverviewMenu::Created() {
    Listen(closeButton->Clicked, &CampaignOverviewMenu::Leave);
    Listen(tabs->OnToggleActivate, [this](auto&, const auto& tab) { SetActiveTab(tab.Index); });
    Listen(MultiplayerCampaign::Instance()->NameLoaded, &CampaignOverviewMenu::SetTenants);
    const auto& year = MultiplayerCampaign::Instance()->LastOccasionData;
    AnalyticsFactory::Instance()->CustomEvent("open_history", "occasion",
                                              std::to_string(year ? year->PlayerOccasion : 0));
}

void CampaignOverviewMenu::Start() {
    if (!Ledger.Definition) InitFromActiveMultiplayerGame();
    SetTenants();
    constexpr size_t Few = 2;
    young->SetActive(Ledger.Years.size() <= Few);
    SetActiveTab(0);
}

void CampaignOverviewMenu::SetActiveTab(size_t index) {
    const std::array pages{&*landOverview, &*profitsOverview, &*stocksOverview, &*upgradesOverview};
    if (index >= pages.size()) {
        return Base::Log("CampaignOverviewMenu").Warn("Trying to set active tab index out of bounds.");
    }
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->GetNode().SetActive(i == index);
    if (Ledger.Definition && !std::exchange(isFilled[index], true)) pages[index]->Fill(Ledger);
}

void CampaignOverviewMenu::SetTenants() {
    const Seats& seats = Ledger.Players;
    for (size_t i = 0; i < seats.size(); ++i) {
        Node& row =
            i < sidebarTenants->ChildCount() ? sidebarTenants->GetChild(i) : sidebarTenants->AddTemplate(tenant);
        row.Find("seat")->Require<CampaignOverviewTenant>().Setup(seats[i]);
    }
}

}  // namespace Gushmere::Client
