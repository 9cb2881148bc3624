#include "client/campaign/CampaignKind.hpp"

#include <algorithm>

#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

bool CampaignKind::NeedsWarning() const {
    if (!Warning) return false;
    const GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    const bool hasWonAny = std::ranges::any_of(
        CampaignKinds, [&](const CampaignKind& kind) { return progress.*kind.IsWon || progress.*kind.IsExpertWon; });
    return !hasWonAny && std::ranges::find(progress.DisplayedWarnings, Warning) == progress.DisplayedWarnings.end();
}

std::string DescribeCampaignSave(const CampaignKind& kind) {
    const auto save = SavefileHelper::Instance()->PeekCampaign(kind.SaveName);
    const std::string title = std::string("campaign_title_") + kind.SaveName;
    if (!save || !save->CampaignData) return Localization::GetString(title);
    const std::string own = "campaign_title_" + save->CampaignData->ID;
    return Localization::GetString(
        "menu_campaign_year", {"campaign", Localization::GetString(Localization::KeyExists(own) ? own : title), "year",
                               std::to_string(save->CampaignData->Occasion)});
}

}  // namespace Gushmere::Client
