#pragma once
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "engine/maths/Random.hpp"

namespace Gushmere::Client {

// Creates random data for a campaign with four AIs.
LedgerData CreateSampleLedger(Engine::Random& random);

// Fills a CampaignOverviewMenu on the same node with random data, for designing its pages without an online campaign.
//
//   canvas.AddTemplate("mpcampaign/overview_sample");
class SampleLedger : public Engine::Component {
public:
    void Created() override;
};

}  // namespace Gushmere::Client
