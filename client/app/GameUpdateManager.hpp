#pragma once
#include <string>
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/DateTime.hpp"

namespace Gushmere::Client {

// A server may announce when it moves on to a newer version: players of older ones are warned 30, 15 and 5 minutes
// before, and then online play ends, since nothing of it would count. Who plays by himself isn't disturbed.
class GameUpdateManager : public Singleton<GameUpdateManager> {
public:
    // Asks the chosen server every 5 minutes until an update is known. What another one has announced is over.
    void StartUpdateChecker();
    int64_t SecondsTillUpdate() const;
    void ShowPopupIfNeeded();  // in the last half hour, to who begins something longer

private:
    void Ask(int round);
    void Watch();
    void Warn(int64_t seconds);
    void EndOnlinePlay();

    std::string server;
    int rounds = 0;
    int warnings = 0;  // given so far
    DateTime nextGameUpdateTime{DateTime::MaxTicks};
    Engine::Handle<GlobalPopup> warning;
    std::vector<TimeManager::Pause> pauses;
    Base::Subscription watching;
};

}  // namespace Gushmere::Client
