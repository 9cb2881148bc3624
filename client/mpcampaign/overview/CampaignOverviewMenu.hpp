#pragma once
#include <array>

#include "client/mpcampaign/overview/CampaignOverviewTenant.hpp"
#include "client/screens/TownScreen.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// A page of the town clerk's ledger.
class OverviewPage : public Engine::Component {
public:
    virtual void InitFromActiveMultiplayerGame() = 0;  // once, when the page is opened first
};

// All years of the open online campaign, on four pages: who got which land, who earned what, who bought the stocks and
// the inventions. The players stand beside them, in the order of the pages' rows.
//
//   MainStreet::Of(GetScene()).OpenScreen("mpcampaign/overview");
class CampaignOverviewMenu : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sidebarTenants), (std::string, tenant, "mpcampaign/overview/tenant"),
                     (Engine::Child<Engine::Node>, tabs), (Engine::Child<OverviewPage>, landOverview),
                     (Engine::Child<OverviewPage>, profitsOverview), (Engine::Child<OverviewPage>, stocksOverview),
                     (Engine::Child<OverviewPage>, upgradesOverview), (Engine::Child<Engine::Button>, closeButton))

    void Created() override;
    void Start() override;
    void SetActiveTab(size_t index);

private:
    void SetTenantsFromMultiplayerData();
    std::array<bool, 4> isFilled{};
};

// The open game's, as all pages order them.
Seats GetSeats();
const Recaps& GetRecaps();

}  // namespace Gushmere::Client
