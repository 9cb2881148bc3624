#include "client/campaign/SaveWords.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"

namespace Gushmere::Client {

std::string NameCampaign(const std::string& saveName, const CampaignSave& save) {
    for (const std::string& id : {save.CampaignData ? save.CampaignData->ID : "", saveName}) {
        const std::string title = "campaign_title_" + id;
        if (Localization::KeyExists(title)) return Localization::GetString(title);
    }
    return saveName;
}

std::string DescribePlay(const CampaignSave& save) {
    if (!save.CampaignData || save.CampaignData->Tenants.empty()) return Localization::GetString("save_untold");
    const Campaign::TenantData& player = save.CampaignData->ActivePlayer();
    return Localization::GetString("save_told", {"year", std::to_string(save.CampaignData->Occasion), "money",
                                                 FormatMoney(player.Money()), "shares", std::to_string(player.Stocks)});
}

std::string NameLand(const SingleGameSave& save) {
    const LevelProgressData level = save.LevelProgressData.value_or(LevelProgressData{});
    const std::string province = level.DeepModeLevelGenInput  ? level.DeepModeLevelGenInput->Province
                                 : level.SingleGameLevelInput ? level.SingleGameLevelInput->Province
                                                              : "";
    const std::string key = "province_name_" + province;
    return Localization::GetString(Localization::KeyExists(key) ? key : "save_some_land");
}

}  // namespace Gushmere::Client
