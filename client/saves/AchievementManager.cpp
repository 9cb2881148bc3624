#include "client/saves/AchievementManager.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

const std::vector<std::string>& AchievementManager::UnlockedAchievements() const {
    return SavefileHelper::Instance()->Progress().UnlockedAchievements;
}

bool AchievementManager::HasAchievement(const std::string& id) const {
    const auto& earned = UnlockedAchievements();
    return std::ranges::find(earned, id) != earned.end();
}

void AchievementManager::EarnAchievement(const std::string& id) {
    if (HasAchievement(id)) return;
    SavefileHelper::Instance()->Progress().UnlockedAchievements.push_back(id);
    if (platform) platform->UnlockAchievement(id);
    AchievementUnlocked.Raise(*this, id);
    // Saves in the background instead of waiting for the disk, because a level may be running.
    SavefileHelper::Instance()->SaveProgress();
    Base::Log("AchievementManager").Info("Earned new achievement: {}", id);
}

void AchievementManager::SetAchievementAPI(IAchievementAPI& api) {
    platform = &api;
    for (const std::string& id : api.GetUnlockedAchievements()) EarnAchievement(id);
    for (const std::string& id : UnlockedAchievements()) {
        if (!api.HasAchievement(id)) api.UnlockAchievement(id);
    }
}

void AchievementManager::CheckCampaignAchievements(const Campaign::CampaignData& campaign, const char* victory) {
    if (!campaign.Campaign) {
        throw std::logic_error("Cannot check for campaign achievements while not in an active campaign");
    }
    const Campaign::TenantData& player = campaign.ActivePlayer();
    const bool isRich = player.Money() > 999'999, ownsAll = player.Stocks > 98;
    if (isRich) EarnAchievement("ach_money_1000000");
    if (campaign.DetermineWinner() != &player) return;
    if (isRich) EarnAchievement("ach_campaign_won_money_1000000");
    if (ownsAll) EarnAchievement("ach_campaign_won_stocks_99");
    if (isRich && ownsAll) EarnAchievement("ach_campaign_won_money_1000000_stocks_99");
    EarnAchievement(victory);
}

}  // namespace Gushmere::Client
