#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "core/level/DateTime.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Limits how long minors and guests may play, as the law demands. The publisher's login tells whether the player is one
// of them. Playing time is counted separately for each player. The component's node survives changes of scenes.
class ChinaAntiAddiction : public Engine::Component {
public:
    static constexpr int PLAYTIME_MINUTES_GUEST = 60, PLAYTIME_MINUTES_MINOR = 90, RESETTIME_DAYS_GUEST = 15,
                         RESETTIME_DAYS_MINOR = 1;

    void Created() override;
    void Update() override;
    void Destroyed() override;

    void Init();  // loads the data of the current account
    bool IsNightTime() const;
    double TotalTimePlayed() const;  // returns the playing time in minutes
    void QuitGame(const char* messageKey);

    // The current time. Tests and tools can replace this function.
    std::function<DateTime()> Now = DateTime::Now;
    std::function<double()> SteadySeconds;  // returns a time that doesn't change when the system clock is set

private:
    bool IsLimited() const { return isMinor || isGuest; }
    std::string GetChinaDate() const;
    void Load();
    void Save();

    std::string user;  // the player whose time is counted; empty if no time is counted
    bool isMinor = false, isGuest = false, isAway = false;
    double startTimePlayed = 0;  // minutes played before the current session
    double startTime = 0;        // when the current session began, as returned by SteadySeconds
    double lastSaved = 0;
    Engine::Handle<GlobalPopup> quitMenu;
    std::vector<TimeManager::Pause> held;
};

}  // namespace Gushmere::Client
