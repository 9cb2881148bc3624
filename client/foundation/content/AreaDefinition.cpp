#include "client/foundation/content/AreaDefinition.hpp"

#include "base/Log.hpp"
#include "client/foundation/content/Rules.hpp"
#include "core/campaign/CampaignDefinition.hpp"

namespace Gushmere::Client {

Campaign::Campaign AreaDefinition::GetCampaign() const { return Campaign::LoadCampaign(campaignConfig, GetRuleText); }

LevelConfig AreaDefinition::GetLevelConfig(const Campaign::Campaign& campaign, bool isDeepMode) const {
    return isDeepMode ? GetUsualRules(true) : GetLevelRules(campaign.LevelConfigName);
}

std::vector<Campaign::CampaignUpgrade> AreaDefinition::GetStartingUpgrades(const Campaign::Campaign& campaign) const {
    std::vector<Campaign::CampaignUpgrade> upgrades;
    for (const std::string& name : startingUpgrades) {
        if (const auto* upgrade = campaign.FindUpgrade(name)) {
            upgrades.push_back(*upgrade);
        } else {
            Base::Log("AreaDefinition")
                .Warn("AreaDefinition asset '{}' attempting to add non-existent upgrade '{}'", provinceName, name);
        }
    }
    return upgrades;
}

}  // namespace Gushmere::Client
