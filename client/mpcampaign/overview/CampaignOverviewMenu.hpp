#pragma once
#include <array>

#include "client/foundation/widgets/Choosing.hpp"
#include "client/mpcampaign/overview/CampaignOverviewTenant.hpp"
#include "client/screens/TownScreen.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A page of the town clerk's ledger.
class OverviewPage : public Engine::Component {
public:
    virtual void Fill(const LedgerData& ledger) = 0;  // once, when the page is opened first
};

// All years of the open online campaign, on four pages: who got which land, who earned what, who bought the stocks and
// the inventions. The players stand beside them, in the order of the pages' rows.
//
//   MainStreet::Of(GetScene()).OpenScreen("mpcampaign/overview");
class CampaignOverviewMenu : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sidebarTenants), (std::string, tenant, "mpcampaign/overview/tenant"),
                     (Engine::Child<ExtendedToggleGroup>, tabs), (Engine::Child<OverviewPage>, landOverview),
                     (Engine::Child<OverviewPage>, profitsOverview), (Engine::Child<OverviewPage>, stocksOverview),
                     (Engine::Child<OverviewPage>, upgradesOverview), (Engine::Child<Engine::Button>, closeButton),
                     (Engine::Child<Engine::Node>, young))  // what the first years leave of a page isn't bare

    void Created() override;
    void Start() override;
    void SetActiveTab(size_t index);

    // The open game's. Who lays the pages out puts other years here before they are shown.
    LedgerData Ledger;
    void InitFromActiveMultiplayerGame();

private:
    void SetTenants();
    std::array<bool, 4> isFilled{};
};

}  // namespace Gushmere::Client
