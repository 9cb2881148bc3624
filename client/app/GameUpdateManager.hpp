#pragma once
#include <string>
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/DateTime.hpp"

namespace Gushmere::Client {

// Handles announcements of server updates. Players with an older version are warned 30, 15 and 5 minutes in advance.
// Then online play ends, because its results would no longer count. Single-player games aren't affected.
class GameUpdateManager : public Singleton<GameUpdateManager> {
public:
    GameUpdateManager();
    // Asks the chosen server every 5 minutes whether an update is planned, until one is announced. Forgets the
    // announcements of other servers.
    void StartUpdateChecker();
    int64_t SecondsTillUpdate() const;
    // Shows the warning if an update is due within half an hour. The promise is resolved when the player has closed it.
    Engine::Promise<> ShowPopupIfNeeded();

private:
    void Ask(int round);
    void Watch();
    Engine::Promise<> Warn(int64_t seconds);
    void EndOnlinePlay();

    std::string server;
    int rounds = 0;
    int warnings = 0;  // how many of the limits for warnings have been reached
    DateTime nextGameUpdateTime{DateTime::MaxTicks};
    Engine::Handle<GlobalPopup> warning;
    std::vector<TimeManager::Pause> pauses;
    Base::Subscription watching;
};

}  // namespace Gushmere::Client
