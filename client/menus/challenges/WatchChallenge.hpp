#pragma once
#include "client/app/SceneSwitcher.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Loads and plays the recording of a player's attempt. Then the menu page `place` opens again, from which it was
// watched. Shows a message if the server refuses.
void WatchChallenge(const Engine::Component& asker, int challengeID, int userID, const ReplayInfo& info,
                    const PreReplayMenuState& place);

}  // namespace Gushmere::Client
