#include "client/town/street/DrillfestLimits.hpp"

#include "client/campaign/CampaignManager.hpp"
#include "client/town/street/MainStreet.hpp"

namespace Gushmere::Client {

void ApplyDrillfestLimits(MainStreet& street) {
    if (!CampaignManager::Instance()->DrillfestChallenge()) return;
    street.ticketFilters.emplace("bank_loan", [] { return TownState::Now()->HasLoans(); });
}

}  // namespace Gushmere::Client
