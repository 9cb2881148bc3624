#include "client/campaign/CampaignKind.hpp"

#include <algorithm>
#include <stdexcept>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

const CampaignKind& CampaignKind::Of(const Campaign::Campaign& definition) {
    const std::string& story = definition.Story.Value;
    // The oldest definitions don't name a story. They belong to the first campaign, which was the only one then.
    if (story.empty()) return CampaignKinds.front();
    const auto found = std::ranges::find(CampaignKinds, story, &CampaignKind::SaveName);
    if (found == CampaignKinds.end()) throw std::invalid_argument("unknown story '" + story + "'");
    return *found;
}

const CampaignKind& CampaignKind::Now() {
    const Campaign::Campaign* played = CampaignManager::Instance()->Campaign();
    if (!played) throw std::logic_error("no campaign is played");
    return Of(*played);
}

std::string CampaignKind::GetIntroduction(const Campaign::CampaignBuilding& building) const {
    const std::string own = Introductions + building.Name;
    const bool isOpenFromStart = building.Occasion == 1;
    return isOpenFromStart && Localization::KeyExists(own) ? own : building.IntroductionLocalization();
}

bool CampaignKind::NeedsWarning() const {
    if (!Warning) return false;
    const GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    const bool hasWonAnyCampaign = std::ranges::any_of(
        CampaignKinds, [&](const CampaignKind& kind) { return progress.*kind.IsWon || progress.*kind.IsExpertWon; });
    const bool hasShownWarning =
        std::ranges::find(progress.DisplayedWarnings, Warning) != progress.DisplayedWarnings.end();
    return !hasWonAnyCampaign && !hasShownWarning;
}

std::string DescribeCampaignSave(const CampaignKind& kind) {
    const auto save = CampaignManager::Instance()->PeekCampaign(kind.SaveName);
    const std::string title = std::string("campaign_title_") + kind.SaveName;
    if (!save) return Localization::GetString(title);
    const Campaign::CampaignData& data = *save->CampaignData;
    const bool hasRules = data.Campaign != nullptr;
    const char* text = hasRules && data.PlayerWon()    ? "menu_campaign_won"
                       : hasRules && data.PlayerLost() ? "menu_campaign_lost"
                                                       : "menu_campaign_year";
    const std::string own = "campaign_title_" + data.ID;
    const std::string name = Localization::GetString(Localization::KeyExists(own) ? own : title);
    return Localization::GetStringWithOptionalValues(text, {"campaign", name, "year", std::to_string(data.Occasion)});
}

}  // namespace Gushmere::Client
