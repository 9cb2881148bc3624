#pragma once
#include <functional>

#include "client/menus/hub/PrivateLevel.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// Shows a slider for each resource of the land. `changed` is called after the player has moved a slider.
void ShowResourceSliders(Engine::List& rows, PrivateLevel& level, std::function<void()> changed);

}  // namespace Gushmere::Client
