#pragma once
#include "client/campaign/CampaignManager.hpp"

namespace Gallery {

// Creates the save of a campaign that was played up to this year.
inline Gushmere::Client::CampaignSave MakeSave(const char* campaign, int year, int shares) {
    auto& campaigns = *Gushmere::Client::CampaignManager::Instance();
    Gushmere::Client::CampaignSave save;
    save.CampaignData = campaigns.CreateCampaign(campaigns.FindCampaign(campaign), 7, "");
    save.CampaignData->Occasion = year;
    save.CampaignData->ActivePlayer().Stocks = shares;
    save.CampaignData->ActivePlayer().SetMoney(1234 * year);
    save.Timestamp = {year};
    return save;
}

}  // namespace Gallery
