#pragma once
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"

namespace Gushmere::Client {

// Shows who bought which land, with a column for each year and the lowest price at the bottom. Equal bids have a common
// label.
class CampaignOverviewLandAuction : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, content), (std::string, column, "mpcampaign/overview/land_year"),
                     (std::string, land, "mpcampaign/overview/land"), (std::string, price, "mpcampaign/overview/price"),
                     (float, randomMargins, 10), (float, randomPortraitRotation, 5), (float, randomLandboxRotation, 5),
                     (float, minOildropValue, 15), (float, maxOildropValue, 80), (float, minOildropScale, 0.9f),
                     (float, maxOildropScale, 1))

    void Fill(const LedgerData& ledger) override;

private:
    void AddLand(Engine::Node& place, const LandBid& bid, const Seats& seats);
};

}  // namespace Gushmere::Client
