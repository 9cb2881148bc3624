#pragma once
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Campaign {
class CampaignData;
}

namespace Gushmere::Client {

// The interface to the achievements of a platform, such as a store.
class IAchievementAPI {
public:
    virtual ~IAchievementAPI() = default;
    virtual void UnlockAchievement(const std::string& id) = 0;
    virtual bool HasAchievement(const std::string& id) = 0;
    virtual std::vector<std::string> GetUnlockedAchievements() = 0;  // for other editions
};

// The player's achievements, which are part of the progress. Callers must ensure that replays don't unlock any.
class AchievementManager : public Singleton<AchievementManager> {
public:
    void EarnAchievement(const std::string& id);
    bool HasAchievement(const std::string& id) const;
    const std::vector<std::string>& UnlockedAchievements() const;
    // Copies achievements between the game and a platform in both directions. The object must exist until the program
    // ends.
    void SetAchievementAPI(IAchievementAPI& api);  // for other editions
    // Unlocks achievements when the player enters the town of an offline campaign. `victory` is the achievement for
    // winning this campaign.
    void CheckCampaignAchievements(const Campaign::CampaignData& campaign, const char* victory);

    Base::Event<AchievementManager, std::string> AchievementUnlocked;

private:
    IAchievementAPI* platform = nullptr;
};

}  // namespace Gushmere::Client
