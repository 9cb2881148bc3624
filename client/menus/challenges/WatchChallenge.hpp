#pragma once
#include "client/app/SceneSwitcher.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Loads and plays the recording of a player's attempt, and then opens the menu page `place` again. Shows a message if
// the server refuses.
void WatchChallenge(const Engine::Component& asker, int challengeID, int userID, const ReplayInfo& info,
                    const PreReplayMenuState& place);

}  // namespace Gushmere::Client
