#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/DateTime.hpp"

namespace Gushmere::Client {

// A server may announce when it moves on to a newer version: players are warned 30, 15 and 5 minutes before, and then
// the game ends, since nothing that is played after it would count.
class GameUpdateManager : public Singleton<GameUpdateManager> {
public:
    void StartUpdateChecker();  // asks every 5 minutes until an update is known; a second call does nothing
    int64_t SecondsTillUpdate() const;

private:
    void Ask();
    void Watch();
    void Warn(int64_t seconds);
    void EndGame();

    bool isRunning = false;
    int warnings = 0;  // given so far
    DateTime nextGameUpdateTime{DateTime::MaxTicks};
    Engine::Handle<GlobalPopup> warning;
    Base::Subscription watching;
};

}  // namespace Gushmere::Client
