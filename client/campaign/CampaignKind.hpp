#pragma once
#include <array>
#include <optional>
#include <string>

#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

// The campaigns to choose from. Normal and expert ones of a kind share a save.
struct CampaignKind {
    const char* SaveName;
    const char* Picture;  // of its land
    bool GlobalProgress::*IsWon;
    bool GlobalProgress::*IsExpertWon;
    const char* Warning;  // under this name it is kept that a beginner was told what he lets himself in for

    std::string GetDefinitionName(bool isExpert) const {
        return isExpert ? std::string(SaveName) + "_expert" : SaveName;
    }
    bool HasSave() const { return SavefileHelper::Instance()->CampaignSaveExists(SaveName); }
    // Expansions want somebody who has won any campaign, or has been told.
    bool NeedsWarning() const;
};

inline constexpr std::array CampaignKinds{
    CampaignKind{SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE, "area/plains", &GlobalProgress::HasWonGushmere,
                 &GlobalProgress::HasWonGushmereExpert, nullptr},
    CampaignKind{SavefileHelper::SAVENAME_CAMPAIGN_VANTREL, "area/volcano", &GlobalProgress::HasWonVantrel,
                 &GlobalProgress::HasWonVantrelExpert, "vantrel"},
    CampaignKind{SavefileHelper::SAVENAME_CAMPAIGN_UNDERGROUND, "area/cliffs", &GlobalProgress::HasWonUnderground,
                 &GlobalProgress::HasWonUndergroundExpert, "underground"}};

// "Vantrel, year 5", or how it ended, as the save tells it; only the name if it tells nothing.
std::string DescribeCampaignSave(const CampaignKind& kind);
bool HasCampaignEnded(const CampaignKind& kind);  // won or lost

}  // namespace Gushmere::Client
