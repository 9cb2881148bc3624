#pragma once
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Campaign {
class CampaignData;
}

namespace Gushmere::Client {

// A platform's own list of achievements.
class IAchievementAPI {
public:
    virtual ~IAchievementAPI() = default;
    virtual void UnlockAchievement(const std::string& id) = 0;
    virtual bool HasAchievement(const std::string& id) = 0;
    virtual std::vector<std::string> GetUnlockedAchievements() = 0;
};

// What is earned once and kept for good, in the player's progress. Replays earn nothing: who calls sees to that.
class AchievementManager : public Singleton<AchievementManager> {
public:
    void EarnAchievement(const std::string& id);
    bool HasAchievement(const std::string& id) const;
    const std::vector<std::string>& UnlockedAchievements() const;
    // What one side has earned, the other gets, too. It must outlive the app.
    void SetAchievementAPI(IAchievementAPI& api);
    // Each time the player enters the town of his own campaign. `victory` is what it earns him to win this one.
    void CheckCampaignAchievements(const Campaign::CampaignData& campaign, const char* victory);

    Base::Event<AchievementManager, std::string> AchievementUnlocked;

private:
    IAchievementAPI* platform = nullptr;
};

}  // namespace Gushmere::Client
