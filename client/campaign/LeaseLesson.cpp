/*
 * Locks the return of land while the beginner tutorial is enabled and not skipped and the year is
 * below YearsOfLearning: year 3 is locked, year 4 isn't.
 */
#include "client/campaign/LeaseLesson.hpp"

#include "client/campaign/CampaignManager.hpp"

namespace Gushmere::Client {

bool IsLeaseReturnLocked() {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    return campaigns.CampaignSave && campaigns.CampaignSave->CampaignData && !campaigns.SkipTutorials() &&
           campaigns.CampaignSave->TutorialData.BeginnerTutorialEnabled &&
           campaigns.CampaignSave->CampaignData->Occasion < YearsOfLearning;
}

}  // namespace Gushmere::Client
