#pragma once
#include <vector>

#include "client/foundation/content/Tip.hpp"
#include "engine/maths/Random.hpp"

namespace Gushmere::Client {

// The advice that suits what the player has reached, and what he plays.
std::vector<const Tip*> GetLoadingTips();
// One of them that wasn't told lately, not even before the game was started anew; null if there is none.
const Tip* ChooseLoadingTip(Engine::Random& random);

}  // namespace Gushmere::Client
