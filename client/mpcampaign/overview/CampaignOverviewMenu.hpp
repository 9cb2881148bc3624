#pragma once
#include <array>

#include "client/foundation/widgets/Choosing.hpp"
#include "client/mpcampaign/overview/CampaignOverviewTenant.hpp"
#include "client/screens/TownScreen.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Base class for the pages of the campaign's overview.
class OverviewPage : public Engine::Component {
public:
    // Creates the page's content when the page is opened for the first time.
    virtual void Fill(const LedgerData& ledger) = 0;
};

// The overview of all years of an online campaign, with four pages: land, profits, shares and upgrades. The players are
// listed beside the pages, in the order of the rows.
//
//   MainStreet::Of(GetScene()).OpenScreen("mpcampaign/overview");
class CampaignOverviewMenu : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sidebarTenants), (std::string, tenant, "mpcampaign/overview/tenant"),
                     (Engine::Child<ExtendedToggleGroup>, tabs), (Engine::Child<OverviewPage>, landOverview),
                     (Engine::Child<OverviewPage>, profitsOverview), (Engine::Child<OverviewPage>, stocksOverview),
                     (Engine::Child<OverviewPage>, upgradesOverview), (Engine::Child<Engine::Button>, closeButton),
                     // A decoration for pages that are still half empty in the first years.
                     (Engine::Child<Engine::Node>, young))

    void Created() override;
    void Start() override;
    void SetActiveTab(size_t index);

    // The data of the open campaign. Tools can replace it before the pages are shown.
    LedgerData Ledger;
    void InitFromActiveMultiplayerGame();

private:
    void SetTenants();
    std::array<bool, 4> isFilled{};
};

}  // namespace Gushmere::Client
