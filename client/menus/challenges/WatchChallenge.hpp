#pragma once
#include "client/app/SceneSwitcher.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Fetches somebody's try and plays it; afterwards the player is back in his place. A refusal is told.
void WatchChallenge(const Engine::Component& asker, int challengeID, int userID, const ReplayInfo& info,
                    const PreReplayMenuState& place);

}  // namespace Gushmere::Client
