#include "client/town/street/DrillfestLimits.hpp"

#include "client/campaign/CampaignManager.hpp"
#include "client/town/street/MainStreet.hpp"

namespace Gushmere::Client {

void ApplyDrillfestLimits(MainStreet& street) {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    const DrillfestCampaignValues* limits = campaigns.DrillfestChallenge();
    if (!limits) return;
    street.ticketFilters.emplace("bank_loan", [] { return TownState::Now()->HasLoans(); });
    const int period = limits->upgradeBuyPeriod;
    if (period < 1) return;
    for (const Campaign::CampaignUpgrade& upgrade : campaigns.Campaign()->Upgrades) {
        street.ticketFilters.emplace(upgrade.Building + "_" + upgrade.Name,
                                     [name = upgrade.Name, first = upgrade.Occasion, period] {
                                         const auto town = TownState::Now();
                                         const int now = town->Data.Occasion;
                                         const bool isSold = first <= now && now < first + period;
                                         return isSold || town->Player().OwnsUpgrade(name);  // to be read
                                     });
    }
}

}  // namespace Gushmere::Client
