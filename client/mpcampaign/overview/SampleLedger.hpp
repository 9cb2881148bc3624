#pragma once
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "engine/maths/Random.hpp"

namespace Gushmere::Client {

// Four machines and years that nobody has played.
LedgerData MakeUpLedger(Engine::Random& random);

// Beside a CampaignOverviewMenu: fills it with them, for whoever lays its pages out without an online campaign.
//
//   canvas.AddTemplate("mpcampaign/overview_sample");
class SampleLedger : public Engine::Component {
public:
    void Created() override;
};

}  // namespace Gushmere::Client
