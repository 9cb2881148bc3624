#include "client/foundation/content/AreaDefinition.hpp"

#include "base/Log.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/level/Json.hpp"

namespace Gushmere::Client {

std::string GetRuleText(const std::string& path) { return GetRunningApp().Resources.GetText("rules/" + path); }

Campaign::Campaign AreaDefinition::GetCampaign() const { return Campaign::LoadCampaign(campaignConfig, GetRuleText); }

LevelConfig AreaDefinition::GetLevelConfig(const Campaign::Campaign& campaign, bool isDeepMode) const {
    const std::string name = isDeepMode ? "levelconfig_deep_mode" : campaign.LevelConfigName;
    return FromJson<LevelConfig>(GetRuleText("Configs/level/" + name));
}

std::vector<Campaign::CampaignUpgrade> AreaDefinition::GetStartingUpgrades(const Campaign::Campaign& campaign) const {
    std::vector<Campaign::CampaignUpgrade> upgrades;
    for (const std::string& name : startingUpgrades) {
        if (const auto* upgrade = campaign.FindUpgrade(name)) {
            upgrades.push_back(*upgrade);
        } else {
            Base::GetLog("AreaDefinition")
                ->warn("AreaDefinition asset '{}' attempting to add non-existent upgrade '{}'", provinceName, name);
        }
    }
    return upgrades;
}

}  // namespace Gushmere::Client
