/*
 * Fetches a player's recording of a challenge under a loading overlay and passes it on to the
 * scene switcher. A failed request ends in DisplayRefusal instead.
 */
#include "client/menus/challenges/WatchChallenge.hpp"

#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/AnalyticsFactory.hpp"

namespace Gushmere::Client {

void WatchChallenge(const Engine::Component& asker, int challengeID, int userID, const ReplayInfo& info,
                    const PreReplayMenuState& place) {
    // The handler of the answer captures by value, because info and place are references that may
    // be gone when it runs.
    LoadingOverlay::During([&] {
        return MultiplayerManager::Instance()->Ask(
            Endpoints::GetChallengeReplay,
            {{"challenge", std::to_string(challengeID)}, {"user", std::to_string(userID)}});
    })
        .Then(asker,
              [=](const Models::GetChallengeReplay& replay) {
                  // Only recordings opened from the leaderboard are reported; those from other
                  // places start without an event.
                  if (place.type == MenuReplayState::LEADERBOARD) {
                      AnalyticsFactory::Instance()->CustomEvent(
                          "watch_challenge_replay",
                          {{"challengeid", std::to_string(challengeID)}, {"userid", std::to_string(userID)}});
                  }
                  SceneSwitcher::Instance()->LoadChallengeReplay(replay, info, place);
              })
        .Catch(asker, DisplayRefusal);
}

}  // namespace Gushmere::Client
