#include "client/menus/challenges/WatchChallenge.hpp"

#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"

namespace Gushmere::Client {

void WatchChallenge(const Engine::Component& asker, int challengeID, int userID, const ReplayInfo& info,
                    const PreReplayMenuState& place) {
    LoadingOverlay::During([&] {
        return MultiplayerManager::Instance()->Ask(
            Endpoints::GetChallengeReplay,
            {{"challenge", std::to_string(challengeID)}, {"user", std::to_string(userID)}});
    })
        .Then(asker,
              [info, place](const Models::GetChallengeReplay& replay) {
                  SceneSwitcher::Instance()->LoadChallengeReplay(replay, info, place);
              })
        .Catch(asker, DisplayRefusal);
}

}  // namespace Gushmere::Client
