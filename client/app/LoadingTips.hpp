#pragma once
#include <vector>

#include "client/foundation/content/Tip.hpp"
#include "engine/maths/Random.hpp"

namespace Gushmere::Client {

// Returns all tips that suit the player's progress and the current game.
std::vector<const Tip*> GetLoadingTips();
// Returns a tip that the player hasn't seen recently, or null if no tip is suitable.
const Tip* ChooseLoadingTip(Engine::Random& random);

}  // namespace Gushmere::Client
