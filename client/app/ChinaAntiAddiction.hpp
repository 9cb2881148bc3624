#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "core/level/DateTime.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// How long children and guests may play: the law's limits, by the publisher's word on who plays. Their minutes are kept
// for each of them; nobody else's are counted. Lives on a node that no change of scene takes away.
class ChinaAntiAddiction : public Engine::Component {
public:
    static constexpr int PLAYTIME_MINUTES_GUEST = 60, PLAYTIME_MINUTES_MINOR = 90, RESETTIME_DAYS_GUEST = 15,
                         RESETTIME_DAYS_MINOR = 1;

    void Created() override;
    void Update() override;
    void Destroyed() override;

    void Init();  // the account and its days, anew
    bool IsNightTime() const;
    double TotalTimePlayed() const;  // minutes
    void QuitGame(const char* messageKey);

    // Tests and pictures bring their own.
    std::function<DateTime()> Now = DateTime::Now;
    std::function<double()> SteadySeconds;  // whatever the player does to his clock

private:
    bool IsLimited() const { return isMinor || isGuest; }
    std::string GetChinaDate() const;
    void Load();
    void Save();

    std::string user;  // whose time runs; empty: nobody's
    bool isMinor = false, isGuest = false, isAway = false;
    double startTimePlayed = 0;  // minutes before
    double startTime = 0;        // this moment, in steady seconds
    double lastSaved = 0;
    Engine::Handle<GlobalPopup> quitMenu;
    std::vector<TimeManager::Pause> held;
};

}  // namespace Gushmere::Client
